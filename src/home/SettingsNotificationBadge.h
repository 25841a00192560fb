#pragma once

#include "platform/objects/Component.h"

class NotificationBadge;
namespace OstrelConnector {
struct CommerceProduct;
}

// Counts the tile backs that have come since the player last looked at theirs.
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
