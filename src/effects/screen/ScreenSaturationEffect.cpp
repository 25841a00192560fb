/*
 * Passes the saturation to the shader as `_Blend`; unlike the darkening effect, this one is idle
 * at 1, not at 0.
 */
#include "effects/screen/ScreenSaturationEffect.h"

#include "effects/screen/Approximately.h"

REGISTER_COMPONENT(ScreenSaturationEffect)

const Material* ScreenSaturationEffect::Prepare()
{
    if (Approximately(m_saturation, 1)) return nullptr; // the picture stays as it is
    m_material.SetFloat("_Blend", m_saturation);
    return &m_material;
}
