#pragma once

#include "platform/objects/Component.h"

#include <cstdint>

class NotificationBadge;

// Shows on the button of the inbox how many messages have come since the badge was last shown.
class InboxNotificationBadge : public Component {
public:
    static int32_t AmountUnReadMessages(int64_t date); // counts the messages that are newer than `date`

protected:
    void OnStart() override;

private:
    void ShowUnread(); // also stores that the player has seen the badge for these messages

    Ref<NotificationBadge> m_notificationBadge;
    PUBLISH(InboxNotificationBadge, Component, m_notificationBadge)
};
