/*
 * When the element wakes, it gives each of its three link buttons an address from the settings and
 * a click handler that reports the event before opening the page.
 */
#include "helpcentre/SocialBarElement.h"

#include "helpcentre/ZelCenter.h"
#include "helpcentre/ZelCenterSettings.h"
#include "platform/device/Device.h"
#include "platform/objects/SceneObject.h"
#include "platform/touch/ClickableItem.h"
#include "ui/layout/LayoutController.h"

REGISTER_COMPONENT(ZelCenterTool::SocialBarElement)

namespace ZelCenterTool {

void SocialBarElement::OnWake()
{
    BaseElement::OnWake();
    const ZelCenterSettings& settings = ZelCenterSettings::Instance();
    SetUpButton(*_twitterButton, "Twitter", settings.twitterProfileAddress);
    SetUpButton(*_facebookButton, "Facebook", settings.facebookProfileAddress);
    SetUpButton(*_websiteButton, "Website", settings.websiteAddress);
    // Comes last, when it is settled which buttons are active.
    GetComponent<LayoutController>()->RepositionChildren();
}

void SocialBarElement::SetUpButton(ClickableItem& button, std::string_view element, const std::string& address)
{
    button.GetObject().SetActive(StringExtension::IsValidUri(address));
    // The handler outlives this call. `address` is copied, but `element` is only a view, so pass a
    // literal.
    button.OnClick.Add(this, [element, address] {
        ZelCenter::TriggerEvent(element);
        Device::Current().OpenAddress(address);
    });
}

} // namespace ZelCenterTool
