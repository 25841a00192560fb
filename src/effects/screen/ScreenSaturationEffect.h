#pragma once

#include "platform/drawing/CameraPass.h"

// Takes the colours out of the picture of its camera; clips drive it.
class ScreenSaturationEffect : public CameraPass {
public:
    const Material* Prepare() override;

private:
    float m_saturation = 1; // 0: grey
    Material m_material{"Hidden/SaturationImageEffectShader"};
    PUBLISH(ScreenSaturationEffect, CameraPass, m_saturation)
};
