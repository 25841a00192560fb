/*
 * Changes the text row in two ways: capitals, and the title entries of the theme.
 */
#include "helpcentre/TitleElement.h"

#include "helpcentre/ZelCenterSettings.h"
#include "platform/drawing/TextMesh.h"
#include "platform/text/Text.h"

REGISTER_COMPONENT(ZelCenterTool::TitleElement)

namespace ZelCenterTool {

// The capitals are what the mesh stores, so `GetText` doesn't return the original spelling.
void TitleElement::SetText(const std::string& text) { TextElement::SetText(ToUpperCase(text)); }

void TitleElement::ApplyTheme(const ZelCenterTheme& theme)
{
    _textField->SetSize(theme.TitleFontSize);
    _textField->SetColor(theme.TitleForegroundColor);
    SetBackgroundColor(theme.TitleBackgroundColor);
}

} // namespace ZelCenterTool
