/*
 * Connects the buttons of the settings to the help centre, the privacy page and the panel for
 * linking a device. The handlers are added once at start, while each enabling brings back the
 * plain settings, whatever was open before. Events from the help centre switch a blocker over the
 * settings on and off.
 */
#include "home/SettingsPopup.h"

#include "connector/QueueExecutor.h"
#include "helpcentre/DataManagementWrapper.h"
#include "helpcentre/HelpCenterWrapper.h"
#include "helpcentre/ZelCenter.h"
#include "platform/device/Device.h"
#include "platform/drawing/TextMesh.h"
#include "platform/objects/SceneObject.h"
#include "platform/text/Text.h"
#include "platform/touch/ClickableItem.h"
#include "services/Methods.h"
#include "services/player/UserMethods.h"
#include "social/accounts/LinkDevicePopup.h"
#include "ui/activators/SceneObjectExtensions.h"
#include "ui/layout/LayoutController.h"
#include "ui/texts/Text.h"

REGISTER_COMPONENT(SettingsPopup)

void SettingsPopup::OnStart()
{
    m_helpButton->OnClick.Add(this, &SettingsPopup::ShowZelCenter);
    m_privacyButton->OnClick.Add(this, &SettingsPopup::ShowPrivacy);
    if (auto* help = ZelCenterTool::ZelCenter::Instance())
        help->OnInteraction.Add(this, &SettingsPopup::BlockWhileHelpIsOpen);
    m_linkDeviceButton->OnClick.Add(this, &SettingsPopup::ShowLinkDevice);
    // Only on this platform can the game let the device vibrate.
    m_vibrations->SetActive(Device::Current().GetPlatform() == "android");
    // Comes after the vibration row is switched on or off, so that the rows are placed with that
    // already decided.
    m_rows->RepositionChildren();
}

void SettingsPopup::OnEnable()
{
    // `ShowLinkDevice` deactivates this content, so it has to be brought back here, at full scale.
    m_settingsContent->SetActive(true);
    m_settingsContent->GetTransform().SetLocalScale(1);
    m_linkDevice->GetObject().SetActive(false);
    m_interactionBlocker->SetActive(false);
    m_title->SetText(ToUpperCase(Text("ui.settings.title"))); // linking a device changes the title
    const auto player = UserMethods::Player();
    const auto* queue = Methods::QueueExecutor();
    // Player 42 with version 1.3 gives "UserID: 42 Version: 1.3"; without a player the text starts
    // at "Version: ".
    m_versionLabel->SetText((player ? "UserID: " + std::to_string(player->userId) + " " : "") +
                            "Version: " + (queue ? queue->Version.value_or("") : ""));
}

// Opens the help centre.
void SettingsPopup::ShowZelCenter()
{
    if (auto* help = ZelCenterTool::ZelCenter::HelpCenter()) help->Open();
}

void SettingsPopup::ShowPrivacy()
{
    if (auto* privacy = ZelCenterTool::ZelCenter::DataManagement()) privacy->Open();
}

void SettingsPopup::BlockWhileHelpIsOpen(const ZelCenterTool::ZelCenterEventArgs& event)
{
    using enum ZelCenterTool::ZelCenterEventType;
    // Other types of event leave the blocker as it is.
    if (event.Type == ZelCenterOpen || event.Type == ZelCenterClose)
        m_interactionBlocker->SetActive(event.Type == ZelCenterOpen);
}

void SettingsPopup::ShowLinkDevice()
{
    // The panel is opened from the callback, not directly after this call.
    SceneObjectExtensions::CustomActivate(*m_settingsContent, false, /*delay=*/{}, [this] { m_linkDevice->OnShow(); });
}
