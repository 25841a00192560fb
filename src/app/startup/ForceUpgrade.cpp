#include "app/startup/ForceUpgrade.h"

#include "platform/device/Device.h"
#include "platform/drawing/TextMesh.h"
#include "platform/objects/SceneObject.h"
#include "platform/text/Text.h"
#include "platform/touch/ClickableItem.h"
#include "services/KestrinHost.h"
#include "services/player/UserMethods.h"
#include "ui/activators/SceneObjectExtensions.h"
#include "ui/texts/Text.h"

REGISTER_COMPONENT(ForceUpgrade)

void ForceUpgrade::OnWake()
{
    m_forceUpgrade->SetActive(false);
    m_forceUpgrade->GetTransform().SetLocalPosition({0, 0, 0}); // wherever it was authored
    // The first event says that the game is too old for the backend, the second that it is too old for the player's
    // document. Both show the same panel.
    KestrinHost::Instance()->QueueExecutor().ForceUpgradeReceivedEvent.Add(this, &ForceUpgrade::ShowForceUpgrade);
    UserMethods::OnPlayerStateForceUpgrade().Add(this, &ForceUpgrade::ShowForceUpdateDeviceSync);
    m_clickOnButton->OnClick.Add(this, &ForceUpgrade::OnClickUpgrade);
}

// The panel never closes again, so each event is needed only once.
void ForceUpgrade::ShowForceUpgrade()
{
    KestrinHost::Instance()->QueueExecutor().ForceUpgradeReceivedEvent.Remove(this, &ForceUpgrade::ShowForceUpgrade);
    ShowPanel();
}

void ForceUpgrade::ShowForceUpdateDeviceSync()
{
    UserMethods::OnPlayerStateForceUpgrade().Remove(this, &ForceUpgrade::ShowForceUpdateDeviceSync);
    ShowPanel();
}

void ForceUpgrade::ShowPanel()
{
    m_title->SetText(ToUpperCase(Text("alert.force_update_title")));
    // Without a store, players have to build the new version themselves.
    const bool hasStore = !KestrinHost::Instance()->GetStoreLink().empty();
    m_contentText->SetText(Text(hasStore ? "alert.force_update_description" : "alert.force_update_from_source"));
    m_clickOnButton->GetObject().SetActive(hasStore);
    if (!hasStore) m_contentText->GetTransform().SetLocalPosition({0, -30, 0}); // centred, as there is no button
    m_buttonText->SetText(Text("alert.force_update_button_title"));
    SceneObjectExtensions::CustomActivate(*m_forceUpgrade, true);
}

void ForceUpgrade::OnClickUpgrade() { Device::Current().OpenAddress(KestrinHost::Instance()->GetStoreLink()); }
