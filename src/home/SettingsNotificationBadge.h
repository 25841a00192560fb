#pragma once

#include "platform/objects/Component.h"

class NotificationBadge;
namespace OstrelConnector {
struct CommerceProduct;
}

// Shows how many tile backs the player has got since they last looked at them.
class SettingsNotificationBadge : public Component {
public:
    void UpdateTilebackNotification();

protected:
    void OnStart() override;

private:
    void OnProductPurchased(const OstrelConnector::CommerceProduct& product);

    Ref<NotificationBadge> m_notificationBadge;
    PUBLISH(SettingsNotificationBadge, Component, m_notificationBadge)
};
