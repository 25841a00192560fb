/*
 * Gives a row its theme and hands out the click event of its inner button, to which subclasses add
 * their handlers. Background and text are set outright, while the icons keep their own shading
 * under the tint.
 */
#include "helpcentre/ButtonElement.h"

#include "helpcentre/ZelCenterSettings.h"
#include "platform/drawing/Sprite.h"
#include "platform/drawing/TextMesh.h"
#include "platform/touch/ClickableItem.h"

REGISTER_COMPONENT(ZelCenterTool::ButtonElement)

namespace ZelCenterTool {

Event<>& ButtonElement::OnClick() const { return _button->OnClick; }

void ButtonElement::ApplyTheme(const ZelCenterTheme& theme)
{
    _textField->SetSize(theme.ButtonFontSize);
    SetColors(theme.GenericButtonForegroundColor, theme.GenericButtonBackgroundColor);
}

void ButtonElement::SetColors(Color foreground, Color background)
{
    SetBackgroundColor(background);
    _textField->SetColor(foreground);
    // Both icons are optional. A white one takes on exactly the foreground colour.
    for (const Ref<Sprite>& icon : {_buttonIcon, _actionIcon})
        if (icon) Tint(*icon, foreground);
}

} // namespace ZelCenterTool
