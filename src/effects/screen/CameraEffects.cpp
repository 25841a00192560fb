/*
 * Switches and fades the full-screen effects on the camera's object. Darkening and colouring count
 * their users: a call with `fadeIn` adds one, a call without it takes one away, and the effect
 * fades out when none is left. Each has one tween, which is killed before another replaces it. The
 * shock wave has neither count nor fade.
 */
#include "effects/screen/CameraEffects.h"

#include "effects/screen/ScreenColorizeEffect.h"
#include "effects/screen/ScreenDarkenEffect.h"
#include "effects/screen/ScreenShockWaveEffect.h"
#include "platform/drawing/Camera.h"
#include "platform/motion/Tweens.h"
#include "platform/objects/SceneObject.h"

#include <algorithm>

REGISTER_COMPONENT(CameraEffects)

namespace {

// Fades from the present strength: from 0, a screen that is dark already would become bright for a moment.
template <class Effect>
Tween FadeBlend(Effect& effect, float to, float duration)
{
    // The setter captures the effect by reference, so the effect must outlive the tween.
    return TweenValue(
        effect, effect.GetBlend(), to, duration, [&effect](float blend) { effect.SetBlend(blend); }, Ease::InOutSine);
}

template <class Effect>
Ref<Effect> FindAndDisable(const SceneObject& camera)
{
    Effect* effect = camera.GetComponent<Effect>();
    // An effect stays disabled until it is used. If the camera lacks it, the reference stays empty
    // and the methods below return early.
    if (effect) effect->SetEnabled(false);
    return effect;
}

} // namespace

CameraEffects* CameraEffects::Main()
{
    const Camera* camera = Camera::Main();
    return camera ? camera->GetComponent<CameraEffects>() : nullptr;
}

void CameraEffects::OnStart()
{
    m_darkenEffect = FindAndDisable<ScreenDarkenEffect>(GetObject());
    m_colorizeEffect = FindAndDisable<ScreenColorizeEffect>(GetObject());
    m_shockwave = FindAndDisable<ScreenShockWaveEffect>(GetObject());
}

// Each call without `fadeIn` takes back one with `fadeIn`. The last of these fades the effect out.
void CameraEffects::DarkenScreen(bool fadeIn, float intensity, float duration)
{
    // A surplus call to fade out is ignored, so the count can't fall below 0.
    if (!m_darkenEffect || (!fadeIn && usagesOnDarkScreen == 0)) return;
    ScreenDarkenEffect& effect = *m_darkenEffect;
    if (fadeIn) {
        // A fade-out that is still running would end by disabling the effect that is needed again.
        m_darkenFade.Kill();
        effect.SetEnabled(true);
        ++usagesOnDarkScreen;
        // The latest intensity wins. Taking back one of two calls changes only the count, not the
        // strength.
        m_darkenFade = FadeBlend(effect, intensity, duration);
    } else if (--usagesOnDarkScreen == 0) {
        m_darkenFade.Kill();
        m_darkenFade = FadeBlend(effect, 0, duration).OnComplete([&effect] { effect.SetEnabled(false); });
    }
}

void CameraEffects::ColorizeScreen(bool fadeIn, float intensity, float duration,
                                   std::shared_ptr<const ScreenColorizeData> customShadeColor)
{
    if (!m_colorizeEffect) return;
    ScreenColorizeEffect& effect = *m_colorizeEffect;
    if (fadeIn) {
        m_colorizeFade.Kill();
        effect.SetColorizeData(std::move(customShadeColor));
        effect.SetEnabled(true);
        m_ColorEffectVisible = true;
        ++usagesOnColorScreen;
        m_colorizeFade = FadeBlend(effect, intensity, duration);
        return;
    }
    // Unlike in `DarkenScreen`, a surplus call gets this far. The count stays at 0, and the flag
    // below keeps the fade-out from starting again.
    SetColorizeEffectUsages(usagesOnColorScreen - 1);
    if (usagesOnColorScreen == 0 && m_ColorEffectVisible) {
        m_ColorEffectVisible = false;
        m_colorizeFade.Kill();
        m_colorizeFade = FadeBlend(effect, 0, duration).OnComplete([&effect] { effect.SetEnabled(false); });
    }
}

// Changes only the count. Even at 0 the colour stays until the next `ColorizeScreen` call without
// `fadeIn`.
void CameraEffects::SetColorizeEffectUsages(int usages) { usagesOnColorScreen = std::max(0, usages); }

void CameraEffects::SetShockWave(float time, bool enabled)
{
    if (!m_shockwave) return;
    // No tween runs here: the wave moves on only when the caller passes another time.
    m_shockwave->SetEnabled(enabled);
    m_shockwave->SetTime(time);
}
