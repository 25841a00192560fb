#include "helpcentre/FooterBarElement.h"

#include "helpcentre/StringExtension.h"
#include "helpcentre/ZelCenterSettings.h"
#include "platform/objects/SceneObject.h"

REGISTER_COMPONENT(ZelCenterTool::FooterBarElement)

namespace ZelCenterTool {

void FooterBarElement::Refresh()
{
    GetObject().SetActive(StringExtension::IsValidEmail(ZelCenterSettings::Instance().supportEmailAddress));
}

float FooterBarElement::GetHeight() const { return GetObject().IsActiveSelf() ? BaseElement::GetHeight() : 0; }

} // namespace ZelCenterTool
