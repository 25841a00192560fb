/*
 * Forwards the row's text to its text mesh and styles it with the body entries of the theme.
 */
#include "helpcentre/TextElement.h"

#include "helpcentre/ZelCenterSettings.h"
#include "platform/drawing/TextMesh.h"

REGISTER_COMPONENT(ZelCenterTool::TextElement)

namespace ZelCenterTool {

std::string TextElement::GetText() const { return _textField->GetText(); }

void TextElement::SetText(const std::string& text) { _textField->SetText(text); }

// Measures the text, not the row, so set the text and its size before asking.
float TextElement::GetTextHeight() const { return _textField->GetEstimatedBounds().Height(); }

void TextElement::ApplyTheme(const ZelCenterTheme& theme)
{
    _textField->SetSize(theme.BodyFontSize);
    _textField->SetColor(theme.TextForegroundColor);
    SetBackgroundColor(theme.TextBackgroundColor);
}

} // namespace ZelCenterTool
