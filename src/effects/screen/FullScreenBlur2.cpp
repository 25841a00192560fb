#include "effects/screen/FullScreenBlur2.h"

#include "platform/drawing/Camera.h"
#include "platform/drawing/MeshRenderer.h"
#include "platform/motion/Tweens.h"
#include "platform/objects/SceneObject.h"

#include <utility>

REGISTER_COMPONENT(FullScreenBlur2)

namespace {

constexpr Color Black{0, 0, 0, 1}; // white, `Color()`, shows the picture as it is
// "_DistanceOffset" says how far the picture has gone: below 0 it shrinks, and at -0.5 it is invisible.
constexpr float WholePicture = 0.001f;
constexpr float GonePicture = -0.5f;
constexpr float FadeOutTime = 0.3f;

} // namespace

void FullScreenBlur2::OnWake()
{
    BlurOverlay::OnWake();
    OverlayMaterial().SetFloat("_DistanceOffset", WholePicture);
}

void FullScreenBlur2::CaptureAndBlurBackground(bool fadeInFromBlack)
{
    KillTweens(*m_meshRenderer); // an earlier fade-out would still hide the overlay
    OverlayMaterial().SetColor("_Color", fadeInFromBlack ? Black : Color());
    if (fadeInFromBlack)
        MaterialColorTo(*m_meshRenderer, "_Color", Color(), /*duration=*/1, Ease::InOutSine);
    else
        OverlayMaterial().SetFloat("_DistanceOffset", WholePicture);
    Capture();
}

void FullScreenBlur2::FadeToBlack() { MaterialColorTo(*m_meshRenderer, "_Color", Black, 1, Ease::InOutSine); }

void FullScreenBlur2::FadeOut()
{
    if (!std::exchange(active, false)) return;
    if (Camera* camera = Camera::Main()) camera->SetEnabled(true);
    MaterialColorBlend(*m_meshRenderer, "_Color", Color{0, 0, 0, 0}, FadeOutTime, Ease::InOutSine).OnComplete([this] {
        GetObject().SetActive(false);
    });
}

void FullScreenBlur2::StartFadeOut(float duration)
{
    MaterialFloatTo(*m_meshRenderer, "_DistanceOffset", GonePicture, duration);
    MaterialFloatTo(*m_meshRenderer, "_Blend", 0, duration, Ease::InOutSine);
}
