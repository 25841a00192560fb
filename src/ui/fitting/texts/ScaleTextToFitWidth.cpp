/*
 * Shrinks a text by the ratio of the allowed width to the measured one.
 */
#include "ui/fitting/texts/ScaleTextToFitWidth.h"

#include "platform/drawing/TextMesh.h"

REGISTER_COMPONENT(ScaleTextToFitWidth)

void ScaleTextToFitWidth::Fit()
{
    if (m_maxWidth < 1) return; // no limit
    // Undoes the previous fit first, so that shrinking doesn't add up over several refreshes.
    text->SetScale(originalScale);
    const float width = text->GetEstimatedBounds().Width();
    if (width > m_maxWidth) Shrink(m_maxWidth / width);
}
