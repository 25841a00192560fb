#include "helpcentre/FooterBarElement.h"

#include "helpcentre/Localisation.h"
#include "helpcentre/ZelCenter.h"
#include "helpcentre/ZelCenterSettings.h"
#include "platform/device/Device.h"
#include "platform/objects/SceneObject.h"
#include "platform/touch/ClickableItem.h"
#include "ui/layout/LayoutController.h"

REGISTER_COMPONENT(ZelCenterTool::FooterBarElement)

namespace ZelCenterTool {

using namespace StringExtension;

bool FooterBarElement::IsNeeded() { return IsValidEmail(ZelCenterSettings::Instance().supportEmailAddress); }

void FooterBarElement::OnWake()
{
    const ZelCenterSettings& settings = ZelCenterSettings::Instance();
    _contactButton->OnClick.Add(this, &FooterBarElement::OpenEmail);
    Offer(*_twitterButton, "Twitter", settings.twitterProfileAddress);
    Offer(*_facebookButton, "Facebook", settings.facebookProfileAddress);
    Offer(*_websiteButton, "Website", settings.websiteAddress);
    _socialBar->RepositionChildren();
}

void FooterBarElement::OpenEmail()
{
    ZelCenter::TriggerEvent("Contact");
    const std::string body =
        ZelCenter::DescribePlayer() + "\n" + Localisation::GetString("support_email_body") + "\n\n";
    Device::Current().OpenAddress("mailto:" + ZelCenterSettings::Instance().supportEmailAddress + "?subject=" +
                                  Escape(Localisation::GetString("support_email_subject")) + "&body=" + Escape(body));
}

void FooterBarElement::Offer(ClickableItem& button, std::string_view element, const std::string& address)
{
    button.GetObject().SetActive(IsValidUri(address));
    button.OnClick.Add(this, [element, address] {
        ZelCenter::TriggerEvent(element);
        Device::Current().OpenAddress(address);
    });
}

} // namespace ZelCenterTool
