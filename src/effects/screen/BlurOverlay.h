#pragma once

#include "platform/drawing/Material.h"
#include "platform/objects/Component.h"

#include <functional>
#include <memory>

class Camera;
class MeshRenderer;
class Texture;

// Base of the overlays that show a blurred still picture of the scene behind a popup. While the overlay is shown, the
// popup may switch the main camera off, so another camera must draw the overlay.
class BlurOverlay : public Component {
public:
    // Blurs the picture, which may be blurred already, over the next frames, while it gets darker.
    void BlurTexture();
    // Enables the main camera and fades the overlay out, then calls back. If the overlay isn't shown, only
    // calls back, at once.
    void AnimateOut(std::function<void()> onComplete);
    MeshRenderer* GetMeshRenderer() const { return m_meshRenderer.Get(); }
    bool IsShowing() const { return active; }

protected:
    void OnWake() override;
    // If the overlay is shown, takes its picture again in the screen's new size.
    void OnResized();

    // Takes a picture of what the main camera shows, and calls `BlurTexture`.
    void Capture();
    // Works also while the overlay is inactive.
    Material& OverlayMaterial() const;
    virtual float GetDarkness() const = 0; // 0 … 1
    virtual void StartFadeOut(float duration) = 0;

    Ref<MeshRenderer> m_meshRenderer;
    int m_blurSteps = 8;
    bool active = false; // true from `BlurTexture` to the start of the fade-out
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
