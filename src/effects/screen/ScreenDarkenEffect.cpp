/*
 * Copies the current blend and overlay into the material at each call that draws, so a changed
 * blend shows with the next one.
 */
#include "effects/screen/ScreenDarkenEffect.h"

#include "effects/screen/Approximately.h"

REGISTER_COMPONENT(ScreenDarkenEffect)

const Material* ScreenDarkenEffect::Prepare()
{
    if (Approximately(m_blend, 0)) return nullptr; // the picture stays as it is
    m_material.SetFloat("_Blend", m_blend);
    m_material.SetTexture("_Overlay", m_overlayTexture);
    return &m_material;
}
