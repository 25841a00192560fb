#pragma once

#include "platform/json/Record.h"

#include <cstdint>
#include <limits>
#include <string>
#include <vector>

// Not given by this version of the game.
struct RankingRewardConfig {
    std::string rewardId;
    int32_t rewardAmount = 0;
    FIELDS(RankingRewardConfig, rewardId, rewardAmount)
};

struct RankingLeagueConfig {
    std::string leagueName; // the key of the name's text
    int32_t leagueId = 0;
    int32_t trophySpan = 0; // the fewest trophies with which a player is in the league
    std::vector<RankingRewardConfig> rankingRewards;
    FIELDS(RankingLeagueConfig, leagueName, leagueId, trophySpan, rankingRewards)
};

// How matches change the trophies of players within a range of trophies.
struct ELOModifier {
    int32_t minTrophies = 0;
    int32_t maxTrophies = 0; // the first number above the range
    double lossMultiplier = 1;
    double winsMultiplier = 1;
    double kValue = 32;         // the most trophies at stake in a match
    int32_t minWonTrophies = 1; // what a win or a draw brings if the calculation gives nothing
    FIELDS(ELOModifier, minTrophies, maxTrophies, lossMultiplier, winsMultiplier, kValue, minWonTrophies)
};

// How many trophies a match brings or costs if `useEloRanking` is off.
struct FixedRanking {
    int32_t minTrophies = 0; // of the player
    int32_t maxTrophies = 0; // the first number above the range
    int32_t wonAmount = 1;
    int32_t lossAmount = 1;
    int32_t drawAmount = 1;
    FIELDS(FixedRanking, minTrophies, maxTrophies, wonAmount, lossAmount, drawAmount)
};

// The document "RankingConfig1" of the server's settings.
struct RankingConfig {
    bool useEloRanking = true;
    int32_t eloMaxDiff = std::numeric_limits<int32_t>::max(); // the largest lead over the opponent that counts
    bool rankingHidden = false;
    std::vector<RankingLeagueConfig> rankingLeagues;
    std::vector<ELOModifier> eloModifiers;
    std::vector<FixedRanking> fixedRanking;
    FIELDS(RankingConfig, useEloRanking, eloMaxDiff, rankingHidden, rankingLeagues, eloModifiers, fixedRanking)
};
