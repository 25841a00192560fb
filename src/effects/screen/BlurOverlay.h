#pragma once

#include "platform/drawing/Material.h"
#include "platform/objects/Component.h"

#include <functional>
#include <memory>

class Camera;
class MeshRenderer;
class Texture;

// Base of the overlays that show the scene behind a popup frozen and blurred. Another camera than the main one draws
// them, which may be switched off meanwhile.
class BlurOverlay : public Component {
public:
    // Blurs what it shows once more.
    void BlurTexture();
    // Calls back at once if nothing is shown; else the main camera is on again, and the overlay gone, by then.
    void AnimateOut(std::function<void()> onComplete);
    MeshRenderer* GetMeshRenderer() const { return m_meshRenderer.Get(); }
    bool IsShowing() const { return active; }

protected:
    void OnWake() override;
    // In a window of another size the picture is taken anew.
    void OnResized();

    // Takes the picture of the main camera and blurs it while its darkness fades in.
    void Capture();
    // Also while it is off.
    Material& OverlayMaterial() const;
    virtual float GetDarkness() const = 0;
    virtual void StartFadeOut(float duration) = 0;

    Ref<MeshRenderer> m_meshRenderer;
    int m_blurSteps = 8;
    bool active = false;
    std::shared_ptr<Texture> renderTexture1;
    std::shared_ptr<Texture> renderTexture2;

private:
    void TakePicture();
    void BlurOnce(float widening);
    Sequence Blur();
    Sequence FadeOutAndHide(std::function<void()> onComplete);

    Material m_horizontal{"Hidden/BlurShaderHorizontal"};
    Material m_vertical{"Hidden/BlurShaderVertical"};
    PUBLISH(BlurOverlay, Component, m_meshRenderer, m_blurSteps)
};
