#include "home/SettingsPopup.h"

#include "connector/QueueExecutor.h"
#include "home/ComingSoon.h"
#include "platform/device/Device.h"
#include "platform/drawing/TextMesh.h"
#include "platform/objects/SceneObject.h"
#include "platform/touch/ClickableItem.h"
#include "services/Methods.h"
#include "services/player/UserMethods.h"
#include "social/accounts/LinkDevicePopup.h"
#include "ui/activators/SceneObjectExtensions.h"
#include "ui/layout/LayoutController.h"

REGISTER_COMPONENT(SettingsPopup)

void SettingsPopup::OnStart()
{
    m_helpButton->OnClick.Add(this, &SettingsPopup::ShowZelCenter);
    m_linkDeviceButton->OnClick.Add(this, &SettingsPopup::ShowLinkDevice);
    m_vibrations->SetActive(Device::Current().GetPlatform() == "android");
    m_rows->RepositionChildren();
}

void SettingsPopup::OnEnable()
{
    m_settingsContent->SetActive(true);
    m_settingsContent->GetTransform().SetLocalScale(1);
    m_linkDevice->GetObject().SetActive(false);
    m_interactionBlocker->SetActive(false);
    const auto player = UserMethods::Player();
    const auto* queue = Methods::QueueExecutor();
    m_versionLabel->SetText((player ? "UserID: " + std::to_string(player->userId) + " " : "") +
                            "Version: " + (queue ? queue->Version.value_or("") : ""));
}

void SettingsPopup::ShowZelCenter() { ShowComingSoon(); }

void SettingsPopup::ShowLinkDevice()
{
    SceneObjectExtensions::CustomActivate(*m_settingsContent, false, {}, [this] { m_linkDevice->OnShow(); });
}
