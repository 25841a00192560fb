#pragma once

#include "effects/screen/ScreenColorizeData.h"
#include "platform/motion/Tween.h"
#include "platform/objects/Component.h"

class ScreenColorizeEffect;
class ScreenDarkenEffect;
class ScreenShockWaveEffect;

// Darkens and tints the main camera's picture for popups, banners and shades. Calls are counted: the effect fades out
// once each call with `fadeIn` has been followed by a call without it.
//
//     if (CameraEffects* effects = CameraEffects::Main()) effects->DarkenScreen(/*fadeIn=*/true, 0.7f, 0.3f);
class CameraEffects : public Component {
public:
    // Returns the effects of the scene's main camera, even while the camera is off; null without effects.
    static CameraEffects* Main();

    // `intensity` is 0 … 1, and has no effect without `fadeIn`. `duration` is in seconds.
    void DarkenScreen(bool fadeIn, float intensity, float duration);
    void ColorizeScreen(bool fadeIn, float intensity, float duration,
                        std::shared_ptr<const ScreenColorizeData> customShadeColor = nullptr);
    // How many calls of `ColorizeScreen` with `fadeIn` haven't been taken back. Setting the number starts no fade.
    void SetColorizeEffectUsages(int usages);
    int GetColorizeEffectUsages() const { return usagesOnColorScreen; }
    bool IsColorEffectVisible() const { return m_ColorEffectVisible; }
    void SetShockWave(float time, bool enabled); // at time 0, the ring is in the middle

protected:
    void OnStart() override;

private:
    Ref<ScreenDarkenEffect> m_darkenEffect;
    Ref<ScreenColorizeEffect> m_colorizeEffect;
    Ref<ScreenShockWaveEffect> m_shockwave;
    int usagesOnDarkScreen = 0;
    int usagesOnColorScreen = 0;
    bool m_ColorEffectVisible = false; // until it begins to fade out
    Tween m_darkenFade;
    Tween m_colorizeFade;
    PUBLISH(CameraEffects, Component)
};
