/*
 * Starts a mail to support when the row is tapped. The tap is reported first; then the address is
 * put together from the settings' support address, a translated subject and a body that begins
 * with the player's description.
 */
#include "helpcentre/ContactButtonElement.h"

#include "helpcentre/Localisation.h"
#include "helpcentre/ZelCenter.h"
#include "helpcentre/ZelCenterSettings.h"
#include "platform/device/Device.h"
#include "platform/drawing/Sprite.h"

REGISTER_COMPONENT(ZelCenterTool::ContactButtonElement)

namespace ZelCenterTool {

void ContactButtonElement::OnWake()
{
    ButtonElement::OnWake();
    OnClick().Add(this, &ContactButtonElement::OpenEmail);
}

void ContactButtonElement::ApplyTheme(const ZelCenterTheme& theme)
{
    // Sets only the colours: unlike in the base class, the text keeps its size.
    SetColors(theme.GenericButtonForegroundColor, theme.GenericButtonBackgroundColor);
}

void ContactButtonElement::OpenEmail()
{
    using StringExtension::Escape; // for a URL
    ZelCenter::TriggerEvent("Contact");
    const std::string body =
        ZelCenter::DescribePlayer() + "\n" + Localisation::GetString("support_email_body") + "\n\n";
    // Subject and body are escaped because a raw "&" in them would begin another field of the
    // address, and line breaks can't stand in one.
    Device::Current().OpenAddress("mailto:" + ZelCenterSettings::Instance().supportEmailAddress + "?subject=" +
                                  Escape(Localisation::GetString("support_email_subject")) + "&body=" + Escape(body));
}

} // namespace ZelCenterTool
