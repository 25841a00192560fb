#pragma once

#include "effects/screen/BlurOverlay.h"

// The blurred background of popups other than the result. It can also fade in from black, and out to black.
class FullScreenBlur2 : public BlurOverlay {
public:
    void CaptureAndBlurBackground(bool fadeInFromBlack);
    // Switches the main camera on again, and makes the picture transparent without shrinking it as `AnimateOut` does.
    void FadeOut();
    void FadeToBlack();

protected:
    void OnWake() override;

private:
    float GetDarkness() const override { return 0.25f; }
    void StartFadeOut(float duration) override;
    PUBLISH(FullScreenBlur2, BlurOverlay)
};
