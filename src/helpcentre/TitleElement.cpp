#include "helpcentre/TitleElement.h"

#include "platform/text/Text.h"

REGISTER_COMPONENT(ZelCenterTool::TitleElement)

namespace ZelCenterTool {

void TitleElement::SetText(const std::string& text) { TextElement::SetText(ToUpperCase(text)); }

} // namespace ZelCenterTool
