#pragma once

#include "platform/json/Record.h"

#include <cstdint>
#include <string>
#include <vector>

// A level of players.
struct LevelConfig {
    int32_t level = 0;
    int32_t deltaXP = 0; // the experience that it takes to pass the level
    FIELDS(LevelConfig, level, deltaXP)

    // The experience at which the level begins and ends, summed over the table.
    int32_t minXp = 0;
    int32_t maxXp = 0;
};

// A booster or another part of the game that players don't have from the beginning.
struct LockedContentConfig {
    OptionalText item;
    int32_t level = 0; // the level that unlocks the item
    FIELDS(LockedContentConfig, item, level)
};

// From the version `versionNumber` of the game on, the player's document has the layout `userStateVersion`.
struct VersionWithUpdatedPlayerState {
    std::string versionNumber;
    int32_t userStateVersion = 0;
    FIELDS(VersionWithUpdatedPlayerState, versionNumber, userStateVersion)
};

// The document "GameConfig1" of the server's settings.
struct GameConfig {
    int32_t edeltaXPIfWonGame = 0; // experience for a match that was won or drawn
    int32_t edeltaXPIfLostGame = 0;
    int32_t coinsGainedIfWon = 0;
    int32_t maxLevel = 0;
    bool overrideDaily = false; // the next daily challenge comes at midnight, not after the hours below
    int32_t hoursUntilNextDailyChallenge = 0;
    std::optional<std::vector<int32_t>> hoursUntilNextDailyChallengeList; // the short challenge's, then the long one's
    int32_t longDailyChallengeWins = 0;                                   // 0: as the challenge is authored
    int32_t analyticsEventLevel = 2;                                      // an `AnalyticsManager::EventLevel`
    int32_t timeForCheckingOnlineStats = 0; // this and the next four: seconds between two requests
    int32_t timeForCheckingChallenge = 0;
    int32_t timeForCheckingOnlineStatsAmazon = 60;
    int32_t timeForCheckingChallengeAmazon = 10;
    int32_t chatRefreshRate = 0;
    int32_t tournamentUnlockedAtLevel = 5;
    int32_t adsStartsOnLevel = 3;
    int32_t rateusWinstreak = 3; // this and the next three: when the game asks for a rating, and how often
    int32_t rateusMinLevel = 1;
    int32_t rateusCloseCallScoreDiff = 5; // points between the players at the end of a close match
    int32_t rateusMaxShow = 3;
    std::optional<std::vector<VersionWithUpdatedPlayerState>> versionsUpdatingPlayerState;
    std::optional<std::vector<int32_t>> rateusHoursForNextTime; // before the game asks again
    std::optional<std::vector<LevelConfig>> levels;             // ascending
    std::optional<std::vector<LockedContentConfig>> lockedContent;
    bool inviteFriendsVisible = true; // not used by this version of the game
    int32_t boosterGraylistSize = 2;  // how many of the last cards aren't drawn again
    int32_t linkDeviceCodeLength = 9;
    bool showAdsOnAmazon = false;
    bool amazonInviteFriendsVisible = false; // not used by this version of the game

    FIELDS(GameConfig, edeltaXPIfWonGame, edeltaXPIfLostGame, coinsGainedIfWon, maxLevel, overrideDaily,
           hoursUntilNextDailyChallenge, hoursUntilNextDailyChallengeList, longDailyChallengeWins, analyticsEventLevel,
           timeForCheckingOnlineStats, timeForCheckingChallenge, timeForCheckingOnlineStatsAmazon,
           timeForCheckingChallengeAmazon, chatRefreshRate, tournamentUnlockedAtLevel, adsStartsOnLevel,
           rateusWinstreak, rateusMinLevel, rateusCloseCallScoreDiff, rateusMaxShow, versionsUpdatingPlayerState,
           rateusHoursForNextTime, levels, lockedContent, inviteFriendsVisible, boosterGraylistSize,
           linkDeviceCodeLength, showAdsOnAmazon, amazonInviteFriendsVisible)
};
