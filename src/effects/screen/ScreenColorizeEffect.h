#pragma once

#include "effects/screen/ScreenColorizeData.h"
#include "platform/drawing/CameraPass.h"

// Tints the picture of its camera, with two coloured lights that move about in it. `CameraEffects` controls it.
class ScreenColorizeEffect : public CameraPass {
public:
    // Null selects the default colours. Without default colours, the last ones stay.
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
    Material m_materialInstance{"Hidden/ColorizeImageEffectShader"}; // a copy: the shared one never changes
    float m_blend = 0;
    PUBLISH(ScreenColorizeEffect, CameraPass, m_defaultColorizeData, m_material)
};
