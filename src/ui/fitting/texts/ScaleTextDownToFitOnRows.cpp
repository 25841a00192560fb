#include "ui/fitting/texts/ScaleTextDownToFitOnRows.h"

#include "platform/drawing/TextMesh.h"

REGISTER_COMPONENT(ScaleTextDownToFitOnRows)

void ScaleTextDownToFitOnRows::Fit()
{
    constexpr float Step = 0.03f;
    constexpr int MaxSteps = 30; // a text with too many line breaks of its own never fits

    text->SetScale(originalScale);
    float scale = originalScale.x;
    for (int i = 0; i < MaxSteps && scale > Step && (text->GetLineCount() > m_rows || text->CutsWord()); ++i) {
        scale -= Step;
        text->SetScale({scale, scale, 1});
    }
}
