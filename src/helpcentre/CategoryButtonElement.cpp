/*
 * Gives a category's button its own theme colours and lays it out with or without an icon.
 */
#include "helpcentre/CategoryButtonElement.h"

#include "helpcentre/ZelCenterSettings.h"
#include "platform/drawing/Sprite.h"
#include "platform/drawing/TextMesh.h"
#include "platform/objects/SceneObject.h"

REGISTER_COMPONENT(ZelCenterTool::CategoryButtonElement)

namespace ZelCenterTool {

void CategoryButtonElement::SetIcon(std::string_view sprite)
{
    _buttonIcon->GetObject().SetActive(!sprite.empty());
    // With an icon, the text stays where it is, so this returns before the move.
    if (!sprite.empty()) return _buttonIcon->SetSprite(sprite);
    // Only x changes: with the default value, a text at (-250, 4, -1) goes to (-327, 4, -1).
    Transform& text = _textField->GetTransform();
    // `_textWithoutIcon` is the text's x if there is no icon.
    text.SetLocalPosition({_textWithoutIcon, text.GetLocalPosition().y, text.GetLocalPosition().z});
}

void CategoryButtonElement::ApplyTheme(const ZelCenterTheme& theme)
{
    _textField->SetSize(theme.ButtonFontSize);
    SetColors(theme.CategoryForegroundColor, theme.CategoryBackgroundColor);
}

} // namespace ZelCenterTool
