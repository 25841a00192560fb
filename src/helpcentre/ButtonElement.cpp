#include "helpcentre/ButtonElement.h"

#include "platform/touch/ClickableItem.h"

REGISTER_COMPONENT(ZelCenterTool::ButtonElement)

namespace ZelCenterTool {

Event<>& ButtonElement::OnClick() const { return _button->OnClick; }

} // namespace ZelCenterTool
