/*
 * On a click, hands the stored keys, colour and argument to the scene's tooltip, with the
 * collider's bounds as the thing to explain.
 */
#include "ui/tooltips/ShowToolTip.h"

#include "platform/objects/SceneObject.h"
#include "platform/touch/BoxCollider.h"
#include "platform/touch/ClickableItem.h"

REGISTER_COMPONENT(ShowToolTip)

void ShowToolTip::OnStart() { GetComponent<ClickableItem>()->OnClick.Add(this, &ShowToolTip::Open); }

// Only stores the text: an open tooltip keeps its content, and the next Open passes on the new
// one.
void ShowToolTip::SetContentText(std::string_view contentKey, const std::optional<std::string>& argument)
{
    m_contentKey = contentKey;
    m_formatArgument = argument;
}

void ShowToolTip::Open()
{
    ToolTip* toolTip = ToolTip::Instance();
    if (!toolTip) return;
    const Bounds bounds = GetComponent<BoxCollider>()->GetBounds();
    const Vector2 center(bounds.GetCenter());
    toolTip->ShowToolTip({center, 0}, bounds.GetSize(), m_titleKey, m_contentKey, m_titleColor, m_formatArgument);
}
