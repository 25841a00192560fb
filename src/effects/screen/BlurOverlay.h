#pragma once

#include "platform/drawing/Material.h"
#include "platform/objects/Component.h"

#include <functional>
#include <memory>

class Camera;
class MeshRenderer;
class Texture;

// Base of the overlays that show the scene behind a popup frozen and blurred. They aren't drawn by the main camera,
// which may be switched off meanwhile.
class BlurOverlay : public Component {
public:
    // Blurs what it shows once more.
    void BlurTexture();
    // Switches the main camera on again and fades the overlay out, then calls back; at once if nothing is shown.
    void AnimateOut(std::function<void()> onComplete);
    MeshRenderer* GetMeshRenderer() const { return m_meshRenderer.Get(); }
    bool IsShowing() const { return active; }

protected:
    void OnWake() override;
    // In a window of another size the picture is taken anew.
    void OnResized();

    // Takes the picture of the main camera and blurs it while its darkness fades in.
    void Capture();
    // The overlay's material, also while the overlay is switched off.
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
