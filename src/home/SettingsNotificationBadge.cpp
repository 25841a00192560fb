/*
 * Compares the number of tile backs owned with the number stored at the last look, and shows the
 * difference on a badge. The count is taken at start, and again after a purchase whose product
 * name begins with the configured prefix.
 */
#include "home/SettingsNotificationBadge.h"

#include "platform/files/Preferences.h"
#include "profile/TilebackManager.h"
#include "services/commerce/CommerceMethods.h"
#include "ui/widgets/NotificationBadge.h"

REGISTER_COMPONENT(SettingsNotificationBadge)

void SettingsNotificationBadge::OnStart()
{
    CommerceMethods::OnProductPurchased().Add(this, &SettingsNotificationBadge::OnProductPurchased);
    UpdateTilebackNotification();
}

void SettingsNotificationBadge::OnProductPurchased(const CommerceProduct& product)
{
    if (product.name.starts_with(CommerceMethods::CommerceConfig().TilebackPrefix)) UpdateTilebackNotification();
}

void SettingsNotificationBadge::UpdateTilebackNotification()
{
    // The view where players choose a tile back stores how many they had when they opened it.
    const int64_t added = TilebackManager::Instance()->CountOwnedWithoutFree() -
                          Preferences::Current().Get("viewedTilebackCount", int64_t{0});
    // With 5 owned and 3 stored, the badge shows 2.
    if (added > 0) m_notificationBadge->ShowBadge(std::to_string(added), /*animate=*/false);
}
