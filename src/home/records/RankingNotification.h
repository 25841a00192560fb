#pragma once

#include "home/records/FirstVisitBadge.h"

// Marks the button of the leagues from the first trophy on.
class RankingNotification : public FirstVisitBadge {
    std::string_view SeenKey() const override { return "rankingNotificationSeen"; }
    bool IsDue() const override;
    PUBLISH(RankingNotification, FirstVisitBadge)
};
