#pragma once

#include "services/settings/RankingConfig.h"

#include <cstdint>
#include <string_view>

struct TarnwickUser;
enum class PlayerEndGameStatusProto : int8_t;

// Trophies and leagues, by the rules of the server's settings.
class RankingConfigMethods {
public:
    static void Init();
    static const RankingConfig& GetRankingConfig();
    static RankingConfig GetConfig(); // parses the document anew

    // Whether the game hides trophies and leagues.
    static bool RankingHidden();
    // The next three return an empty league if the settings have none.
    static RankingLeagueConfig GetRankingForTrophyCount(int32_t trophies);
    // Returns the league above that of a player with so many trophies, or the highest league if there is none above.
    static RankingLeagueConfig GetNextRankingForTrophyCount(int32_t trophies);
    static RankingLeagueConfig GetRankingLeagueConfig(int32_t leagueId);
    static std::optional<RankingRewardConfig> GetRankingReward(int32_t leagueId, std::string_view rewardId);

    static ELOModifier GetEloModifierForTrophyCount(int32_t trophies);
    static FixedRanking GetFixedRankingForTrophyCount(int32_t trophies);
    // The player's trophies after a match that ended with `status`.
    static int32_t GetNewThropieRating(int32_t playerTrophies, int32_t opponentTrophies,
                                       PlayerEndGameStatusProto status);
    // How many trophies the player gets for a match against `opponent` that ends with `status`; negative if it costs
    // some.
    static int32_t GetTrophyChange(const TarnwickUser& opponent, PlayerEndGameStatusProto status);
    // Settles the trophies of a ranked match whose result was never shown. Leaving a match costs as many as giving up.
    static void UpdateStoredRankChange();
};
