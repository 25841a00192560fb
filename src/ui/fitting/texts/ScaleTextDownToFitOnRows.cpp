#include "ui/fitting/texts/ScaleTextDownToFitOnRows.h"

#include "platform/drawing/TextMesh.h"

REGISTER_COMPONENT(ScaleTextDownToFitOnRows)

void ScaleTextDownToFitOnRows::Fit()
{
    constexpr float Step = 0.03f;
    constexpr int MostSteps = 30; // a text of too many forced lines never fits

    text->SetScale(originalScale);
    float scale = originalScale.x;
    for (int i = 0; i < MostSteps && scale > Step && (text->GetLineCount() > m_rows || text->CutsWord()); ++i) {
        scale -= Step;
        text->SetScale({scale, scale, 1});
    }
}
