#include "peers/backend/FreeProducts.h"

#include "connector/Times.h"
#include "peers/backend/Packs.h"
#include "platform/text/Dates.h"

#include <algorithm>
#include <functional>

using OstrelConnector::CommerceProduct;

namespace {

bool Contains(const std::vector<std::string>& names, const std::string& name)
{
    return std::ranges::find(names, name) != names.end();
}

// ---- the rules: each returns whether it gives the player the product, and if so, records the claim ----

bool ClaimStartCard(const FreeClaim& claim, const std::string& product)
{
    const CommerceConfig& commerce = claim.configuration.commerce;
    return product.starts_with(commerce.BoosterPrefix) &&
           Contains(commerce.StartBoosters, product.substr(commerce.BoosterPrefix.size())) &&
           claim.books.Claim(claim.player, "start set", product, claim.now);
}

// Any card is free if the player has an open pack to choose it from. This closes the pack.
bool ClaimCardOfPack(const FreeClaim& claim, const std::string& product)
{
    return product.starts_with(claim.configuration.commerce.BoosterPrefix) &&
           Packs(claim.books).CloseLatest(claim.player);
}

// For each level that the player reaches, every product in `LevelUpProductsStoreKey` is free once. Levels that unlock
// cards give none.
bool ClaimLevelReward(const FreeClaim& claim, const std::string& product)
{
    if (!Contains(claim.configuration.commerce.LevelUpProductsStoreKey, product)) return false;
    const GameConfig& game = claim.configuration.game;
    const auto unlocksCard = [&](int32_t level) {
        return game.lockedContent && std::ranges::any_of(*game.lockedContent, [&](const LockedContentConfig& content) {
                   return content.level == level &&
                          std::ranges::find(claim.configuration.cards, content.item.value_or(""), &Card::name) !=
                              claim.configuration.cards.end();
               });
    };
    int64_t needed = 0; // the experience with which the level begins; 0 for the first one, which has no reward
    for (const LevelConfig& level : game.levels.value_or(std::vector<LevelConfig>())) {
        const bool isReached = needed > 0 && needed <= claim.experience;
        needed += level.deltaXP;
        if (isReached && !unlocksCard(level.level) &&
            claim.books.Claim(claim.player, "level up " + product, std::to_string(level.level), claim.now))
            return true;
    }
    return false;
}

// Returns the configured product, or else the first one in the catalogue that is for tasks. The client does the same.
std::string RewardForTask(const Configuration& configuration, const OptionalText& configured)
{
    if (configured && configuration.catalogue->Find(*configured)) return *configured;
    for (const auto& product : configuration.catalogue->GetProducts())
        if (product->name.starts_with(configuration.commerce.DailyQuestPrefix)) return product->name;
    return "";
}

// Returns when the reward of a daily task is due again: some hours after it was claimed, or at the next midnight, UTC.
int64_t NextDueTime(const GameConfig& game, size_t taskIndex, int64_t claimed)
{
    if (game.overrideDaily) return (claimed / Times::MillisecondsPerDay + 1) * Times::MillisecondsPerDay;
    const auto hours = game.hoursUntilNextDailyChallengeList.value_or(std::vector<int32_t>());
    const int64_t pause =
        hours.empty() ? game.hoursUntilNextDailyChallenge : hours[std::min(taskIndex, hours.size() - 1)];
    // The client may ask a little too early, as its clock isn't exactly the backend's: allow a minute.
    return claimed + pause * Times::MillisecondsPerHour - Times::MillisecondsPerMinute;
}

bool ClaimTaskReward(const FreeClaim& claim, const std::string& product)
{
    if (product == claim.configuration.commerce.DailyTutorialQuestFinal)
        return claim.books.Claim(claim.player, "first task", /*item=*/"", claim.now);
    const ProductConfig& configured = claim.configuration.products;
    const std::string rewards[] = {RewardForTask(claim.configuration, configured.shortDailyQuestRewardProduct),
                                   RewardForTask(claim.configuration, configured.longDailyQuestRewardProduct)};
    for (size_t task = 0; task < std::size(rewards); ++task) {
        if (product != rewards[task]) continue;
        // If both tasks give the same product, it can be claimed twice. The backend then can't tell which task was
        // done, and uses the pause of the first task for both.
        const bool isSecond = task > 0 && product == rewards[0];
        const std::string rule = TaskRule + product + (isSecond ? " again" : "");
        const int64_t claimed = claim.books.GetLatestClaim(claim.player, rule, claim.now);
        if (claim.now >= NextDueTime(claim.configuration.game, isSecond ? 0 : task, claimed) &&
            claim.books.Claim(claim.player, rule, std::to_string(claim.now), claim.now))
            return true;
    }
    return false;
}

bool ClaimGift(const FreeClaim& claim, const std::string& product)
{
    // The dates are in the player's local time, and the backend doesn't know the time zone.
    constexpr int64_t largestUtcOffset = 14 * Times::MillisecondsPerHour;
    return std::ranges::any_of(claim.configuration.gifts.gifts, [&](const OneTimeGift& gift) {
        const auto start = ReadDate(gift.startDate.value_or("")), end = ReadDate(gift.endDate.value_or(""));
        return gift.giftProductKey == product && start && end && claim.now >= *start - largestUtcOffset &&
               claim.now <= *end + largestUtcOffset &&
               claim.books.Claim(claim.player, "gift", gift.uniqueGiftKey.value_or(product), claim.now);
    });
}

// The first invited friend brings the first reward, the second friend the second, and so on. If there are more friends
// than rewards, each further one brings the last reward again.
bool ClaimFriendReward(const FreeClaim& claim, const std::string& product)
{
    const std::string& prefix = claim.configuration.commerce.InviteFriendRewardPrefix;
    if (!product.starts_with(prefix)) return false;
    const int64_t invited = claim.books.CountClaims(claim.player, InvitedFriendsRule);
    std::string reward;
    for (int64_t number = 1; number <= invited; ++number) {
        const std::string next = prefix + std::to_string(number);
        if (claim.configuration.catalogue->Find(next)) reward = next;
        if (reward == product && claim.books.Claim(claim.player, "friend", std::to_string(number), claim.now))
            return true;
    }
    return false;
}

// ---- tournaments ----

bool IsFirstEntryFree(const TournamentTier& tier) { return tier.firstEntryFree || tier.entryFeeProduct.empty(); }

// Whether the player has won at least so often. The backend may have counted one win less: if a connection breaks at
// the end of a match, the result can be known to the player's device alone.
bool HasEnoughWins(const FreeClaim& claim, int64_t wins)
{
    return claim.books.CountClaims(claim.player, TournamentWinRule) >= wins - 1;
}

// Uses up one of the player's entries to the tournament. Returns false if there is none left.
bool UseEntry(const FreeClaim& claim, const TournamentTier& tier, int32_t year)
{
    const std::string rule = "run " + tier.id; // has a claim for each entry that was used up
    const int64_t paid = claim.books.CountClaims(claim.player, TournamentEntryRule + tier.entryFeeProduct);
    for (int64_t entry = 1; entry <= paid; ++entry)
        if (claim.books.Claim(claim.player, rule, std::to_string(entry), claim.now)) return true;
    return IsFirstEntryFree(tier) && claim.books.Claim(claim.player, rule, "free " + std::to_string(year), claim.now);
}

// A run through a tournament ends with one prize, which depends on the number of wins: `rewardProducts` has one for
// each number, from 0. The prize uses up one entry and these wins, and can be claimed at any later time.
bool ClaimPrizeOfRun(const FreeClaim& claim, const std::string& product)
{
    for (const Tournament& tournament : claim.configuration.tournaments.tournaments)
        for (const TournamentTier& tier : tournament.tournamentTiers) {
            if (!tier.rewardProducts) continue;
            const auto prize = std::ranges::find(*tier.rewardProducts, product);
            const int64_t wins = prize - tier.rewardProducts->begin();
            if (prize == tier.rewardProducts->end() || !HasEnoughWins(claim, wins) ||
                !UseEntry(claim, tier, tournament.GetSeason(claim.now).year))
                continue;
            for (int64_t win = 0; win < wins; ++win)
                claim.books.DeleteLatestClaim(claim.player, TournamentWinRule);
            return true;
        }
    return false;
}

// Whoever has taken part gets a prize once a year for each number of wins that they have reached. If several numbers
// give the same product, the highest is claimed first: the others can still be claimed with fewer wins.
bool ClaimPrizeOfYear(const FreeClaim& claim, const std::string& product)
{
    struct Prize {
        size_t wins;
        std::string rule;
        std::string item;
    };
    std::vector<Prize> prizes; // those that the player has reached and that give this product, claimed or not
    for (const Tournament& tournament : claim.configuration.tournaments.tournaments) {
        const std::string rule = "record " + std::to_string(tournament.GetSeason(claim.now).year);
        const auto add = [&](const ProductsByWins& products, const std::string& tier) {
            for (size_t wins = 0; products && wins < products->size(); ++wins)
                if ((*products)[wins] == product && HasEnoughWins(claim, static_cast<int64_t>(wins)))
                    prizes.push_back({wins, rule, tier + " " + std::to_string(wins)});
        };
        bool takesPart = false;
        for (const TournamentTier& tier : tournament.tournamentTiers) {
            if (!IsFirstEntryFree(tier) &&
                claim.books.CountClaims(claim.player, TournamentEntryRule + tier.entryFeeProduct) == 0)
                continue;
            takesPart = true;
            add(tier.oneTimeProducts, tier.id);
        }
        // A tournament has no id of its own: its first tier's id stands for it.
        if (takesPart) add(tournament.overallOneTimeRewards, "whole " + tournament.tournamentTiers.front().id);
    }
    std::ranges::sort(prizes, std::greater(), &Prize::wins);
    return std::ranges::any_of(
        prizes, [&](const Prize& prize) { return claim.books.Claim(claim.player, prize.rule, prize.item, claim.now); });
}

// The first rule that gives the product is used. A card of the start set, for example, doesn't close a pack.
constexpr bool (*Rules[])(const FreeClaim&, const std::string& product) = {
    &ClaimStartCard, &ClaimCardOfPack,   &ClaimLevelReward, &ClaimTaskReward,
    &ClaimGift,      &ClaimFriendReward, &ClaimPrizeOfRun,  &ClaimPrizeOfYear,
};

} // namespace

bool ClaimFreeProduct(const FreeClaim& claim, const CommerceProduct& product)
{
    return std::ranges::any_of(Rules, [&](auto* rule) { return rule(claim, product.name); });
}
