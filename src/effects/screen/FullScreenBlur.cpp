/*
 * Swaps the material of the result's blurred overlay, and fades the overlay out by moving one
 * shader value, `_Blend`, from 1 down to 0.
 */
#include "effects/screen/FullScreenBlur.h"

#include "platform/drawing/MeshRenderer.h"
#include "platform/motion/Tweens.h"

REGISTER_COMPONENT(FullScreenBlur)

void FullScreenBlur::SetMaterial(const std::shared_ptr<const Material>& material)
{
    if (m_meshRenderer) m_meshRenderer->SetMaterial(material);
}

void FullScreenBlur::StartFadeOut(float duration)
{
    OverlayMaterial().SetFloat("_Blend", 1); // begins darker than the overlay was until now
    MaterialFloatTo(*m_meshRenderer, "_Blend", 0, duration, Ease::InOutSine);
}
