/*
 * Counts the messages dated after the stored date and shows their number on a badge. OnStart does
 * this at once if the configuration is there, and otherwise when it arrives. ShowUnread then
 * stores the date of the first configured message, against which the next count is made.
 */
#include "social/inbox/InboxNotificationBadge.h"

#include "platform/files/Preferences.h"
#include "platform/text/Dates.h"
#include "services/settings/GameConfigMethods.h"
#include "services/settings/InboxConfigMethods.h"
#include "ui/widgets/NotificationBadge.h"

#include <algorithm>
#include <limits>
#include <string>

REGISTER_COMPONENT(InboxNotificationBadge)

namespace {

constexpr const char* LastSeenKey = "dateLastSeenInbox";
constexpr int64_t Earliest = std::numeric_limits<int64_t>::min(); // stands for a missing or unreadable date

} // namespace

void InboxNotificationBadge::OnStart()
{
    if (GameConfigMethods::IsConfigReceived()) return ShowUnread();
    // The messages are received together with the game's configuration.
    GameConfigMethods::OnGameConfigReceive().Add(this, &InboxNotificationBadge::ShowUnread);
}

int32_t InboxNotificationBadge::AmountUnReadMessages(int64_t date)
{
    return static_cast<int32_t>(std::ranges::count_if(
        InboxConfigMethods::GetAllValidMessageForPlayer(), [&](const InboxMessageConfig& message) {
            // A message with an unreadable date becomes Earliest, which is never greater than
            // `date`, so it isn't counted.
            return message.date && ReadDate(*message.date).value_or(Earliest) > date;
        }));
}

void InboxNotificationBadge::ShowUnread()
{
    // Ends the subscription made in OnStart, so that a configuration received later doesn't count
    // again.
    GameConfigMethods::OnGameConfigReceive().Remove(this, &InboxNotificationBadge::ShowUnread);
    Preferences& preferences = Preferences::Current();
    const int32_t unread = AmountUnReadMessages(ReadDate(preferences.Get(LastSeenKey, "")).value_or(Earliest));
    // Without unread messages the stored date stays as it was.
    if (unread < 1) return;
    m_notificationBadge->ShowBadge(std::to_string(unread));
    // The first message in the configuration is the newest one.
    preferences.Set(LastSeenKey, InboxConfigMethods::GetAllMessages().front().date.value_or(""));
}
