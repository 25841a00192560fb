#pragma once

#include "home/records/FirstVisitBadge.h"

// Marks the tab of the tournaments once they are open.
class LeagueTabNotification : public FirstVisitBadge {
    std::string_view SeenKey() const override { return "tournamentNotificationSeen"; }
    bool IsDue() const override;
    PUBLISH(LeagueTabNotification, FirstVisitBadge)
};
