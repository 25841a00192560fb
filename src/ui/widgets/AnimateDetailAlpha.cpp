/*
 * Pushes the product of two alphas into the listed sprites, texts and tinted materials, but only
 * when `m_alpha` differs from the value that was applied last.
 */
#include "ui/widgets/AnimateDetailAlpha.h"

#include "platform/drawing/Sprite.h"
#include "platform/drawing/TextMesh.h"

REGISTER_COMPONENT(AnimateDetailAlpha)

void AnimateDetailAlpha::OnEnable()
{
    m_alpha = m_startAlpha;
    m_alphaLastFrame = -999; // no alpha, so that `OnUpdate` sees a change
    // Applies the start alpha at once instead of waiting for the next frame.
    OnUpdate();
}

void AnimateDetailAlpha::SetAlpha(float alpha)
{
    m_alpha = alpha;
    OnUpdate();
}

// `OnUpdate` shows the new value only if `m_alpha` has changed, too.
void AnimateDetailAlpha::SetDetailAlpha(float alpha)
{
    m_detailAlpha = alpha;
    OnUpdate();
}

void AnimateDetailAlpha::OnUpdate()
{
    if (m_alpha == m_alphaLastFrame) return;
    m_alphaLastFrame = m_alpha;
    // With an alpha of 0.5 and a detail alpha of 0.4, everything is shown at 0.2.
    const float alpha = m_alpha * m_detailAlpha;
    for (const Ref<Sprite>& sprite : m_sprites)
        if (sprite) sprite->SetAlpha(alpha);
    for (const Ref<TextMesh>& text : m_textMeshes)
        if (text) text->SetAlpha(alpha);
    for (const Ref<Renderer>& renderer : m_tintRenderers)
        if (renderer) {
            Material& material = renderer->GetMaterial();
            // Replaces only the tint's alpha, so each material keeps its own color.
            material.SetColor("_Tint", material.GetColor("_Tint").WithAlpha(alpha));
        }
}
