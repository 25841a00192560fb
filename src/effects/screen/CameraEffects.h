#pragma once

#include "effects/screen/ScreenColorizeData.h"
#include "platform/motion/Tween.h"
#include "platform/objects/Component.h"

class ScreenColorizeEffect;
class ScreenDarkenEffect;
class ScreenShockWaveEffect;

// Darkens and colours the main camera's picture for popups, banners and shades. Requests are counted: each fades an
// overlay in, and it fades out when the last one is given back.
//
//     if (CameraEffects* effects = CameraEffects::Main()) effects->DarkenScreen(true, 0.7f, 0.3f);
class CameraEffects : public Component {
public:
    // Of the scene's main camera, also while that is switched off; null if it has none.
    static CameraEffects* Main();

    // Requests it up to that intensity, or gives it back (the intensity doesn't matter then).
    void DarkenScreen(bool fadeIn, float intensity, float duration);
    void ColorizeScreen(bool fadeIn, float intensity, float duration,
                        std::shared_ptr<const ScreenColorizeData> customShadeColor = nullptr);
    // The open requests for the colours, without any fade.
    void SetColorizeEffectUsages(int usages);
    int GetColorizeEffectUsages() const { return usagesOnColorScreen; }
    bool IsColorEffectVisible() const { return m_ColorEffectVisible; }
    void SetShockWave(float time, bool enabled);

protected:
    void OnStart() override;

private:
    Ref<ScreenDarkenEffect> m_darkenEffect;
    Ref<ScreenColorizeEffect> m_colorizeEffect;
    Ref<ScreenShockWaveEffect> m_shockwave;
    int usagesOnDarkScreen = 0;
    int usagesOnColorScreen = 0;
    bool m_ColorEffectVisible = false;
    Tween m_darkenFade;
    Tween m_colorizeFade;
    PUBLISH(CameraEffects, Component)
};
