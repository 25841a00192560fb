/*
 * Copies the ring's time, textures and scales into the material at each call. It never returns
 * null, so a time of 0 doesn't switch the effect off.
 */
#include "effects/screen/ScreenShockWaveEffect.h"

#include "platform/drawing/Screen.h"

REGISTER_COMPONENT(ScreenShockWaveEffect)

const Material* ScreenShockWaveEffect::Prepare()
{
    const Vector2 screen = Screen::GetSize();
    // Height over width: 2 on a screen of 1000 by 2000.
    m_material.SetFloat("_ScreenRatio", screen.y / screen.x);
    m_material.SetFloat("_DistortionScale", m_distortionScale);
    m_material.SetFloat("_NoiceScale", m_noiceScale);
    m_material.SetTexture("_Distortion", m_noiceMap);
    m_material.SetTexture("_Wave", m_waveTexture);
    m_material.SetFloat("_AnimationTime", m_time);
    return &m_material;
}
