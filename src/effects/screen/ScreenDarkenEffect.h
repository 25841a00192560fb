#pragma once

#include "platform/drawing/CameraPass.h"

// Darkens the picture of its camera. `CameraEffects` controls it.
class ScreenDarkenEffect : public CameraPass {
public:
    void SetBlend(float blend) { m_blend = blend; } // 0: off
    float GetBlend() const { return m_blend; }
    const Material* Prepare() override;

private:
    std::shared_ptr<const Texture> m_overlayTexture; // drawn over the picture; null for plain darkness
    float m_blend = 0;
    Material m_material{"Hidden/DarkenImageEffectShader"};
    PUBLISH(ScreenDarkenEffect, CameraPass, m_overlayTexture)
};
