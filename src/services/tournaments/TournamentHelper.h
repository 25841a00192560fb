#pragma once

#include "connector/Commerce.h"
#include "platform/objects/Math.h"
#include "services/player/TWUserState.h"
#include "services/tournaments/TournamentConfig.h"
#include "services/tournaments/TournamentReward.h"

#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

// The rules of tournaments: which one the player is in, how far they have come, and what that is worth.
class TournamentHelper {
public:
    using Product = std::shared_ptr<const OstrelConnector::CommerceProduct>;

    // Null while the player takes part in none, or the configuration doesn't know it any more.
    static std::shared_ptr<const Tournament> GetActiveTournament();
    static std::shared_ptr<const TournamentTier> GetActiveTournamentTier();
    static bool IsTournamentActive();
    static bool IsTournamentTierActive(const TournamentTier& tier);
    // Whether the player's run has ended, and only its prize is left to claim. True if `tournament` is null.
    static bool IsTournamentOver(const Tournament* tournament);

    // Also true if only the year's first run is free, and the player hasn't had it yet.
    static bool IsEntryFree(const TournamentTier& tier);
    // The name under which the player's document keeps the best run of the year.
    static std::string GetRecordId(const TournamentTier& tier);
    static std::optional<TournamentHighestWins> GetTournamentHighestWins(const TournamentTier& tier);
    static int32_t GetHighestWinForTier(const TournamentTier& tier);
    static int32_t GetHighestWinForTournament(const Tournament& tournament);

    // The ladder's prize for a number of wins. None without a ladder.
    static std::optional<TournamentRewards> GetRewardsForTier(const TournamentTier& tier, int32_t winLevel);
    // What is given once a year for that number of wins. None if there is nothing.
    static std::optional<TournamentRewards> GetOneTimeRewardsForWinLevel(const Tournament& tournament,
                                                                         const TournamentTier& tier, int32_t win);
    static std::optional<std::map<int32_t, std::optional<TournamentRewards>>>
    GetOneTimeRewardsForTier(const Tournament& tournament, const TournamentTier& tier);
    static TournamentRewards GetTopPrizeIncludeOneTimes(const Tournament& tournament, const TournamentTier& tier,
                                                        bool excludeTileBacks);
    static bool CanUserClaimOneTimeReward(const Tournament& tournament, const TournamentTier& tier);
    // As a player counts it: coins, gems or cards.
    static int32_t GetAmountOfReward(const TournamentReward& reward);

    // ---- what can be offered ----

    // Whether the catalogue has all that can be won. False if `tier` is null.
    static bool IsTournamentProductsFetched(const TournamentTier* tier);
    static bool IsTournamentProductsFetched(const Tournament& tournament);
    // Whether the player is in it, can enter it, or soon will be able to.
    static bool ShowTournament(const Tournament& tournament);

    // ---- of any product ----

    // The backend draws the cards of these: they are never opened here.
    static bool IsRandomCardBundle(std::string_view productName);
    static RewardType GetRewardTypeFromProduct(const OstrelConnector::CommerceProduct& product);
    // Not for `TournamentReward::m_totalAmount`, which has the product's own amount in it.
    static int32_t GetAmountFromProduct(const OstrelConnector::CommerceProduct& product, int32_t multiplier);
    static std::string GetWordForWins(int32_t wins); // "win" or "wins"
    static std::string GetSpriteNameFromRewardType(RewardType type);
    static std::string GetStackSpriteNameFromRewardType(RewardType type);
    static Color GetColorFromRewardType(RewardType type);
};
