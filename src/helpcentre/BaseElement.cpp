#include "helpcentre/BaseElement.h"

#include "helpcentre/ZelCenterSettings.h"
#include "platform/drawing/Renderer.h"

REGISTER_COMPONENT(ZelCenterTool::BaseElement)

namespace ZelCenterTool {

void BaseElement::OnWake() { ApplyTheme(ZelCenterSettings::Instance().theme); }

} // namespace ZelCenterTool
