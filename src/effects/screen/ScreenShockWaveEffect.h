#pragma once

#include "platform/drawing/CameraPass.h"

// Distorts the picture of its camera along a ring that grows from the middle.
class ScreenShockWaveEffect : public CameraPass {
public:
    void SetTime(float time) { m_time = time; } // 0: the ring is in the middle; 5: beyond the corners
    const Material* Prepare() override;

private:
    std::shared_ptr<const Texture> m_noiceMap;
    std::shared_ptr<const Texture> m_waveTexture; // across the ring, from its outer to its inner edge
    float m_distortionScale = 0.03f;              // how far the ring shifts the picture, as a part of the screen
    float m_noiceScale = 2;                       // how often the noise repeats over the screen
    float m_time = 0;
    Material m_material{"Hidden/ShockWaveImageEffectShader"};
    PUBLISH(ScreenShockWaveEffect, CameraPass, m_noiceMap, m_waveTexture, m_distortionScale, m_noiceScale)
};
