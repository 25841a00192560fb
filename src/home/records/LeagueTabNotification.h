#pragma once

#include "home/records/FirstVisitBadge.h"

// Marks the tab of the tournaments as new once the player's level has unlocked them.
class LeagueTabNotification : public FirstVisitBadge {
    std::string_view SeenKey() const override { return "tournamentNotificationSeen"; }
    bool IsDue() const override;
    PUBLISH(LeagueTabNotification, FirstVisitBadge)
};
