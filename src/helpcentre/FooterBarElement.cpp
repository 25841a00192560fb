#include "helpcentre/FooterBarElement.h"

#include "helpcentre/StringExtension.h"
#include "helpcentre/ZelCenterSettings.h"
#include "platform/drawing/TextMesh.h"
#include "platform/objects/SceneObject.h"

REGISTER_COMPONENT(ZelCenterTool::FooterBarElement)

namespace ZelCenterTool {

void FooterBarElement::ApplyTheme(const ZelCenterTheme& theme)
{
    _background->SetColor(theme.GenericElementBackgroundColor);
    _bodyText->SetColor(theme.GenericElementForegroundColor);
}

void FooterBarElement::Refresh()
{
    GetObject().SetActive(StringExtension::IsValidEmail(ZelCenterSettings::Instance().supportEmailAddress));
}

float FooterBarElement::GetHeight() const { return GetObject().IsActiveSelf() ? BaseElement::GetHeight() : 0; }

} // namespace ZelCenterTool
