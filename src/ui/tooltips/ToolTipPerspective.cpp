#include "ui/tooltips/ToolTipPerspective.h"

#include "platform/drawing/Camera.h"
#include "platform/drawing/Screen.h"
#include "platform/drawing/SlicedSprite.h"
#include "platform/drawing/TextMesh.h"
#include "platform/objects/Scenes.h"

REGISTER_COMPONENT(ToolTipPerspective)

namespace {

constexpr float BelowCenter = 120; // from the middle of the card to the tooltip
constexpr float AroundTexts = 20;  // the space above and below the texts, together
constexpr float HalfWidth = 150;   // of the bubble, which must be on the screen

} // namespace

ToolTipPerspective* ToolTipPerspective::Instance()
{
    return Scenes::FindComponent<ToolTipPerspective>(IncludeInactive);
}

void ToolTipPerspective::ShowToolTip(Vector3 centerPosition, Vector3 size, std::string_view titleKey,
                                     std::string_view contentKey, Color titleColor,
                                     const std::optional<std::string>& formatArgument)
{
    if (IsShowing(titleKey)) return;
    SetTexts(titleKey, contentKey, formatArgument);
    m_title->SetColor(titleColor);
    m_title->SetScale({1, 1, 1});
    while (m_title->CutsWord()) // the longest names are shrunk rather than cut
        m_title->SetScale(m_title->GetScale() * 0.97f);

    const float titleHeight = m_title->GetEstimatedBounds().Height();
    m_content->GetTransform().SetLocalPosition({0, -titleHeight, -1}); // below the title
    SetBubbleHeight(m_content->GetEstimatedBounds().Height() + AroundTexts + titleHeight);
    GetTransform().SetPosition(centerPosition - Vector3(0, BelowCenter, 0));
    PointUp();
    KeepOnScreen();
    Appear();
}

void ToolTipPerspective::KeepOnScreen()
{
    const Camera& camera = *Camera::ForLayer(GetObject().GetLayer());
    const float width = camera.GetExtents().Width();
    const auto toScreenX = [&](float offset) { // in units from the left edge
        const Vector3 point = GetTransform().GetPosition() + Vector3(offset, 0, 0);
        return camera.WorldToScreen(point).x / Screen::GetSize().x * width;
    };
    float shift = 0;
    if (const float left = toScreenX(-HalfWidth); left < m_padding) shift = m_padding - left;
    if (const float right = toScreenX(HalfWidth); right > width - m_padding) shift = width - m_padding - right;

    for (Transform* part : {m_textTransform.Get(), &m_background->GetTransform()}) {
        const Vector3 position = part->GetLocalPosition();
        part->SetLocalPosition({shift, position.y, position.z});
    }
}
