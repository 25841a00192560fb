#include "effects/screen/BlurOverlay.h"

#include "platform/drawing/Camera.h"
#include "platform/drawing/MeshRenderer.h"
#include "platform/drawing/Screen.h"
#include "platform/log/Debug.h"
#include "platform/motion/Tweens.h"
#include "platform/objects/SceneObject.h"

#include <algorithm>
#include <cmath>

REGISTER_COMPONENT(BlurOverlay)

namespace {

constexpr float FadeInTime = 0.3f;
constexpr float FadeOutTime = 0.5f;
constexpr float Widening = 1.033f; // how much wider each step blurs than the one before

} // namespace

void BlurOverlay::OnWake()
{
    OnResized();
    Screen::OnResized().Add(this, &BlurOverlay::OnResized);
}

void BlurOverlay::OnResized()
{
    // A quarter of the screen's width and height is enough for a blur.
    const Vector2 screen = Screen::GetSize();
    const int width = std::max(1, static_cast<int>(screen.x) / 4), height = std::max(1, static_cast<int>(screen.y) / 4);
    renderTexture1 = std::make_shared<Texture>(width, height);
    renderTexture2 = std::make_shared<Texture>(width, height);
    if (!active) return;
    // An overlay that is shown needs its picture again, and at once as blurred as before.
    TakePicture();
    for (int i = 0; i < m_blurSteps; ++i)
        BlurOnce(std::pow(Widening, static_cast<float>(i)));
}

Material& BlurOverlay::OverlayMaterial() const { return m_meshRenderer->GetMaterial(); }

void BlurOverlay::Capture()
{
    TakePicture();
    BlurTexture();
}

void BlurOverlay::TakePicture()
{
    OverlayMaterial().SetMainTexture(renderTexture1);
    if (Camera* camera = Camera::Main()) {
        m_meshRenderer->GetMesh() = Mesh::Quad(camera->GetExtents().Size());
        camera->RenderInto(*renderTexture1);
    }
}

void BlurOverlay::BlurTexture() { StartSequence(Blur()); }

Sequence BlurOverlay::Blur()
{
    active = true;
    OverlayMaterial().SetFloat("_Blend", 0); // how dark the picture is
    MaterialFloatTo(*m_meshRenderer, "_Blend", GetDarkness(), FadeInTime, Ease::InOutSine);
    for (int i = 0; i < m_blurSteps; ++i) {
        BlurOnce(std::pow(Widening, static_cast<float>(i)));
        co_await NextFrame();
    }
}

// Blurs the first texture: sideways into the second one, and then vertically back into the first.
void BlurOverlay::BlurOnce(float widening)
{
    m_horizontal.SetFloat("_PixelSize", widening / static_cast<float>(renderTexture1->GetWidth()));
    m_vertical.SetFloat("_PixelSize", widening / static_cast<float>(renderTexture1->GetHeight()));
    Screen::Blit(renderTexture1, *renderTexture2, m_horizontal);
    Screen::Blit(renderTexture2, *renderTexture1, m_vertical);
}

void BlurOverlay::AnimateOut(std::function<void()> onComplete)
{
    Debug::Log(std::string("AnimateOut, active = ") + (active ? "True" : "False"));
    if (active)
        StartSequence(FadeOutAndHide(std::move(onComplete)));
    else if (onComplete)
        onComplete();
}

Sequence BlurOverlay::FadeOutAndHide(std::function<void()> onComplete)
{
    active = false;
    // Enables only the component: if a popup has deactivated the camera's object, the object stays inactive.
    if (Camera* camera = Camera::Main()) camera->SetEnabled(true);
    StartFadeOut(FadeOutTime);
    co_await Seconds(FadeOutTime);
    GetObject().SetActive(false);
    if (onComplete) onComplete();
}
