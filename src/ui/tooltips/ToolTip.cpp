/*
 * Fills, sizes, places and shows the scene's tooltip for whichever object asks for it. The same
 * title and content texts are reused for each call, so every call that isn't ignored sets them
 * anew.
 */
#include "ui/tooltips/ToolTip.h"

#include "platform/drawing/TextMesh.h"
#include "platform/objects/Scenes.h"

REGISTER_COMPONENT(ToolTip)

namespace {

constexpr float AroundContent = 100; // the title and the space above and below the texts

} // namespace

ToolTip* ToolTip::Instance() { return Scenes::FindComponent<ToolTip>(IncludeInactive); }

void ToolTip::ShowToolTip(Vector3 centerPosition, Vector3 size, std::string_view titleKey, std::string_view contentKey,
                          TitleColor titleColor, const std::optional<std::string>& formatArgument)
{
    if (IsShowing(titleKey)) return;
    SetTexts(titleKey, contentKey, formatArgument);
    // Needs the new content from SetTexts, as the height follows from it: a text 60 high gives a
    // bubble of 160.
    SetBubbleHeight(m_content->GetEstimatedBounds().Height() + AroundContent);
    Place(centerPosition, size.y);
    Appear();
    SetTitleColor(titleColor);
}

// White sets a colour too, since the title may still have the one from an earlier call.
void ToolTip::SetTitleColor(TitleColor color)
{
    switch (color) {
    case TitleColor::White:
        return m_title->SetColor(Color()); // white
    case TitleColor::Green:
        return m_title->SetColor(m_titleColorGreen);
    case TitleColor::Magenta:
        return m_title->SetColor(m_titleColorMagenta);
    case TitleColor::Blue:
        return m_title->SetColor(m_titleColorBlue);
    case TitleColor::Yellow:
        return m_title->SetColor(m_titleColorYellow);
    }
}
