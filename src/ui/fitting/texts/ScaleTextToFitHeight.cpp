/*
 * Shrinks a text by the ratio of the allowed height to the measured one.
 */
#include "ui/fitting/texts/ScaleTextToFitHeight.h"

#include "platform/drawing/TextMesh.h"

REGISTER_COMPONENT(ScaleTextToFitHeight)

void ScaleTextToFitHeight::Fit()
{
    if (m_maxHeight < 1) return; // no limit
    // Measuring at the original scale lets a text grow back once its content gets shorter.
    text->SetScale(originalScale);
    const float height = text->GetEstimatedBounds().Height();
    // A height of 80 with a limit of 60 gives the factor 0.75.
    if (height > m_maxHeight) Shrink(m_maxHeight / height);
}
