/*
 * Shrinks two texts to one common scale whenever either is refreshed, so that the wider one keeps
 * within the maximum width.
 */
#include "ui/toolbox/ScaleTextsToFitWidth.h"

#include "platform/drawing/TextMesh.h"

#include <algorithm>

REGISTER_COMPONENT(ScaleTextsToFitWidth)

void ScaleTextsToFitWidth::OnStart()
{
    for (const Ref<TextMesh>& text : {text1, text2})
        text->OnRefresh.Add(this, [this](TextMesh&) { Fit(); });
    Fit();
}

void ScaleTextsToFitWidth::Fit()
{
    if (m_isFitting || !text1 || !text2) return;
    // Both texts are measured with the font and the scale of the first one.
    const float width =
        std::max(text1->GetEstimatedBounds().Width(), text1->GetEstimatedBounds(text2->GetText()).Width());
    if (width <= m_maxWidth) return;
    // At scale 1, a width of 400 and a limit of 300 give 0.75.
    const float scale = text1->GetScale().x * m_maxWidth / width;
    // If setting a scale refreshes a text, Fit is called again; the flag ends that inner call.
    m_isFitting = true;
    text1->SetScale({scale, scale, 1});
    text2->SetScale({scale, scale, 1});
    m_isFitting = false;
}
