#pragma once

#include "effects/screen/BlurOverlay.h"

// The blurred background of other popups, which can also come from black and go into it.
class FullScreenBlur2 : public BlurOverlay {
public:
    void CaptureAndBlurBackground(bool fadeInFromBlack);
    // Fades the picture out by its colour, without moving it as `AnimateOut` does.
    void FadeOut();
    void FadeToBlack();

protected:
    void OnWake() override;

private:
    float GetDarkness() const override { return 0.25f; }
    void StartFadeOut(float duration) override;
    PUBLISH(FullScreenBlur2, BlurOverlay)
};
