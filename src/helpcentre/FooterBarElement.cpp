#include "helpcentre/FooterBarElement.h"

#include "helpcentre/StringExtension.h"
#include "helpcentre/ZelCenterSettings.h"
#include "platform/drawing/TextMesh.h"
#include "platform/objects/SceneObject.h"

#include <algorithm>

REGISTER_COMPONENT(ZelCenterTool::FooterBarElement)

namespace ZelCenterTool {

void FooterBarElement::ApplyTheme(const ZelCenterTheme& theme)
{
    BaseElement::ApplyTheme(theme);
    _titleText->SetColor(theme.TitleForegroundColor);
    _bodyText->SetColor(theme.GenericElementForegroundColor);
}

void FooterBarElement::Refresh()
{
    const ZelCenterSettings& settings = ZelCenterSettings::Instance();
    const auto pages = {settings.twitterProfileAddress, settings.facebookProfileAddress, settings.websiteAddress};
    _takesLetters = StringExtension::IsValidEmail(settings.supportEmailAddress);
    GetObject().SetActive(_takesLetters || std::ranges::any_of(pages, &StringExtension::IsValidUri));
    for (const Ref<SceneObject>& part : _letters)
        part->SetActive(_takesLetters);
    const Vector3 place = _ground->GetLocalPosition();
    _ground->SetLocalPosition({place.x, GetHeight(), place.z});
}

float FooterBarElement::GetHeight() const
{
    if (!GetObject().IsActiveSelf()) return 0;
    return _takesLetters ? BaseElement::GetHeight() : _heightWithoutLetters;
}

} // namespace ZelCenterTool
