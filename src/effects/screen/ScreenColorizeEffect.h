#pragma once

#include "effects/screen/ScreenColorizeData.h"
#include "platform/drawing/CameraPass.h"

// Washes the picture of its camera in colours, with two lights that wander through it. `CameraEffects` drives it.
class ScreenColorizeEffect : public CameraPass {
public:
    // Null stands for the default colours. If there are none, the last colours stay.
    void SetColorizeData(std::shared_ptr<const ScreenColorizeData> data);
    void SetBlend(float blend) { m_blend = blend; } // 0: off
    float GetBlend() const { return m_blend; }
    const Material* Prepare() override;
    const Material& GetMaterial() const { return m_materialInstance; }

protected:
    void OnWake() override;

private:
    std::shared_ptr<const ScreenColorizeData> m_defaultColorizeData;
    std::shared_ptr<const ScreenColorizeData> m_activeColorizeData;
    std::shared_ptr<const Material> m_material;
    Material m_materialInstance{"Hidden/ColorizeImageEffectShader"}; // its own, so that the shared one never changes
    float m_blend = 0;
    PUBLISH(ScreenColorizeEffect, CameraPass, m_defaultColorizeData, m_material)
};
