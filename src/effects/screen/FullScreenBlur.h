#pragma once

#include "effects/screen/BlurOverlay.h"

// The blurred background of a match's result. The result screen chooses its material.
class FullScreenBlur : public BlurOverlay {
public:
    void SetMaterial(const std::shared_ptr<const Material>& material);
    void CaptureAndBlurBackground() { Capture(); }

private:
    float GetDarkness() const override { return 0.75f; }
    void StartFadeOut(float duration) override;
    PUBLISH(FullScreenBlur, BlurOverlay)
};
