#pragma once

#include "connector/Users.h"
#include "services/player/OnlineApplicationActivity.h"
#include "services/player/TWPublicUserState.h"

#include <cstdint>

struct LevelConfig;

// Every user of the game, with the public documents that travel in the record.
struct TarnwickUser : OstrelConnector::SessionUser {
    OptionalText publicClientReadWriteState; // a document, as JSON text
    VIRTUAL_FIELDS(TarnwickUser, SessionUser, publicClientReadWriteState)

    // Set by the friends' online-status check, and never stored.
    bool online = false;
    OnlineApplicationActivity applicationActivityId = OnlineApplicationActivity::Online;
    int64_t timeSinceLastSeen = 0;

    TWPublicUserState GetPublicUserState() const;
    // For the player of this device the local copy, which may be newer.
    TWPublicReadWriteUserState GetPublicReadWriteUserState() const;

    // In capitals, and short enough for every panel.
    std::string GetUsernameTruncated() const;
    int32_t GetExperience() const;
    int32_t GetLevel() const; // 0 during the tutorial
    int32_t GetNextLevel() const;
    bool WillLevelUp(int32_t newXp) const;
    LevelConfig GetLevelConfig() const;
    int32_t GetOnlineStatusAsInt() const { return online ? 1 : 0; }
};
