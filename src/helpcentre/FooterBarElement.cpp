/*
 * Fits the footer to the addresses in the settings: it is hidden, low or at full height.
 */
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
    m_hasSupportEmail = StringExtension::IsValidEmail(settings.supportEmailAddress);
    // One valid page address is enough to keep the bar visible without an e-mail address.
    GetObject().SetActive(m_hasSupportEmail || std::ranges::any_of(pages, &StringExtension::IsValidUri));
    for (const Ref<SceneObject>& part : _letters) // what is about e-mails to the support
        part->SetActive(m_hasSupportEmail);
    // This has to come last, as GetHeight depends on both the active flag and m_hasSupportEmail.
    // With pages but no e-mail, the default height puts the background's edge at 118.
    const Vector3 position = _ground->GetLocalPosition(); // of the background's upper edge
    _ground->SetLocalPosition({position.x, GetHeight(), position.z});
}

float FooterBarElement::GetHeight() const
{
    // A hidden bar takes no room, so layouts can use the height without asking whether the bar is
    // shown.
    if (!GetObject().IsActiveSelf()) return 0;
    return m_hasSupportEmail ? BaseElement::GetHeight() : _heightWithoutLetters;
}

} // namespace ZelCenterTool
