#pragma once

#include "connector/Users.h"
#include "services/player/OnlineApplicationActivity.h"
#include "services/player/TWPublicUserState.h"

#include <cstdint>

struct LevelConfig;

// A user of the game: the player of this device, a friend or an opponent. The record includes the public documents.
struct TarnwickUser : OstrelConnector::SessionUser {
    OptionalText publicClientReadWriteState; // a document, as JSON text
    VIRTUAL_FIELDS(TarnwickUser, SessionUser, publicClientReadWriteState)

    // Set by the friends' online-status check, and never stored.
    bool online = false;
    OnlineApplicationActivity applicationActivityId = OnlineApplicationActivity::Online;
    int64_t timeSinceLastSeen = 0; // milliseconds

    TWPublicUserState GetPublicUserState() const;
    // For the player of this device, returns the local copy, which may be newer than the record.
    TWPublicReadWriteUserState GetPublicReadWriteUserState() const;

    // The name as panels show it: in capitals, and cut if it is long.
    std::string GetUsernameTruncated() const;
    int32_t GetExperience() const;
    int32_t GetLevel() const; // 0 for all users while the player of this device is in the tutorial
    int32_t GetNextLevel() const;
    bool WillLevelUp(int32_t newXp) const; // if the experience rises to `newXp`
    LevelConfig GetLevelConfig() const;
    int32_t GetOnlineStatusAsInt() const { return online ? 1 : 0; }
};
