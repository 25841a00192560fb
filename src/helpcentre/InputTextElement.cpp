/*
 * Passes text and alignment on to the input field, and gives it the theme's font size and colours.
 */
#include "helpcentre/InputTextElement.h"

#include "helpcentre/ZelCenterSettings.h"
#include "platform/drawing/TextMesh.h"
#include "ui/input/TextInputTW.h"

REGISTER_COMPONENT(ZelCenterTool::InputTextElement)

namespace ZelCenterTool {

const std::string& InputTextElement::GetText() const { return _inputField->GetText(); }
void InputTextElement::SetText(std::string_view text) { _inputField->SetText(text); }
void InputTextElement::SetAlignment(Anchor alignment) { _inputField->SetAlignment(alignment); }

void InputTextElement::ApplyTheme(const ZelCenterTheme& theme)
{
    TextMesh& label = _inputField->GetInputLabel();
    label.SetSize(theme.BodyFontSize);
    // The font size above applies in either case, but the text and background colours are only set
    // together, so that they suit each other.
    if (!HasBackground()) return; // the authored colour of the text fits what is behind the field
    label.SetColor(theme.TextForegroundColor);
    SetBackgroundColor(theme.TextBackgroundColor);
}

} // namespace ZelCenterTool
