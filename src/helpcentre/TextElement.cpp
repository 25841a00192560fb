#include "helpcentre/TextElement.h"

#include "platform/drawing/TextMesh.h"

REGISTER_COMPONENT(ZelCenterTool::BaseElement)
REGISTER_COMPONENT(ZelCenterTool::TextElement)

namespace ZelCenterTool {

std::string TextElement::GetText() const { return _textField->GetText(); }

void TextElement::SetText(const std::string& text) { _textField->SetText(text); }

} // namespace ZelCenterTool
