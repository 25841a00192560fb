#pragma once

#include "home/records/FirstVisitBadge.h"

// Marks the button of the leagues as new once the player has a trophy.
class RankingNotification : public FirstVisitBadge {
    std::string_view SeenKey() const override { return "rankingNotificationSeen"; }
    bool IsDue() const override;
    PUBLISH(RankingNotification, FirstVisitBadge)
};
