#pragma once

#include "platform/drawing/CameraPass.h"

// Makes the picture of its camera less colourful. Clips animate `m_saturation`.
class ScreenSaturationEffect : public CameraPass {
public:
    const Material* Prepare() override;

private:
    float m_saturation = 1; // 0: grey, 1: unchanged
    Material m_material{"Hidden/SaturationImageEffectShader"};
    PUBLISH(ScreenSaturationEffect, CameraPass, m_saturation)
};
