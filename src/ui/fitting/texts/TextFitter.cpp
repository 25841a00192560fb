/*
 * Runs the derived class's `Fit` at the start and after each refresh of the text, and ignores
 * refreshes that `Fit` itself causes.
 */
#include "ui/fitting/texts/TextFitter.h"

#include "platform/drawing/TextMesh.h"
#include "platform/objects/SceneObject.h"

REGISTER_COMPONENT(TextFitter)

void TextFitter::OnStart()
{
    text = GetComponent<TextMesh>();
    // Must be stored before the first `Fit`, which may already change the scale.
    originalScale = text->GetScale();
    text->OnRefresh.Add(this, [this](TextMesh&) { Refit(); });
    Refit();
}

void TextFitter::Refit()
{
    if (m_isFitting) return;
    m_isFitting = true;
    Fit();
    m_isFitting = false;
}

// Works on the current scale, so `Fit` has to restore `originalScale` before it measures and calls
// this.
void TextFitter::Shrink(float factor)
{
    const Vector3 scale = text->GetScale();
    text->SetScale({scale.x * factor, scale.y * factor, 1});
}
