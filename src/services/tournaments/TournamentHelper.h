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

// The rules of tournaments: which one the player takes part in, how far they have come, and what they win.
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

    // The tier's prize for a number of wins. Nothing if the tier has no prizes at all.
    static std::optional<TournamentRewards> GetRewardsForTier(const TournamentTier& tier, int32_t winLevel);
    // What is given once a year for that number of wins, if anything.
    static std::optional<TournamentRewards> GetOneTimeRewardsForWinLevel(const Tournament& tournament,
                                                                         const TournamentTier& tier, int32_t win);
    static std::optional<std::map<int32_t, std::optional<TournamentRewards>>>
    GetOneTimeRewardsForTier(const Tournament& tournament, const TournamentTier& tier);
    // The prize for the most wins, and all that is given once a year. `excludeTileBacks` has no effect.
    static TournamentRewards GetTopPrizeIncludeOneTimes(const Tournament& tournament, const TournamentTier& tier,
                                                        bool excludeTileBacks);
    static bool CanUserClaimOneTimeReward(const Tournament& tournament, const TournamentTier& tier);
    // The amount that players see: of coins, gems or cards.
    static int32_t GetAmountOfReward(const TournamentReward& reward);

    // ---- whether to show a tournament ----

    // Whether the catalogue has all products that can be won. False if `tier` is null.
    static bool IsTournamentProductsFetched(const TournamentTier* tier);
    static bool IsTournamentProductsFetched(const Tournament& tournament);
    // Whether the player takes part in the tournament, can enter it, or soon will be able to.
    static bool ShowTournament(const Tournament& tournament);

    // ---- how to show a reward ----

    // Whether the bundle's cards are drawn by the backend, so that the game can't know them in advance.
    static bool IsRandomCardBundle(std::string_view productName);
    static RewardType GetRewardTypeFromProduct(const OstrelConnector::CommerceProduct& product);
    // How much `multiplier` pieces of the product give; always 1 for a product without an amount. For an amount of a
    // `TournamentReward`, use `GetAmountOfReward`.
    static int32_t GetAmountFromProduct(const OstrelConnector::CommerceProduct& product, int32_t multiplier);
    static std::string GetWordForWins(int32_t wins); // "win" or "wins"
    static std::string GetSpriteNameFromRewardType(RewardType type);
    static std::string GetStackSpriteNameFromRewardType(RewardType type); // a pile of coins, for example
    static Color GetColorFromRewardType(RewardType type);
};
