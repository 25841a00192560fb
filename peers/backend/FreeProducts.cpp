#include "peers/backend/FreeProducts.h"

#include "connector/Times.h"
#include "peers/backend/Packs.h"
#include "platform/text/Dates.h"

#include <algorithm>
#include <functional>

using OstrelConnector::CommerceProduct;

namespace {

bool Holds(const std::vector<std::string>& names, const std::string& name)
{
    return std::ranges::find(names, name) != names.end();
}

// ---- the rules ----

bool IsOfStartSet(const FreeClaim& call, const std::string& product)
{
    const CommerceConfig& commerce = call.configuration.commerce;
    return product.starts_with(commerce.BoosterPrefix) &&
           Holds(commerce.StartBoosters, product.substr(commerce.BoosterPrefix.size())) &&
           call.books.Claim(call.player, "start set", product, call.now);
}

bool IsPickedFromPack(const FreeClaim& call, const std::string& product)
{
    return product.starts_with(call.configuration.commerce.BoosterPrefix) && Packs(call.books).CloseLatest(call.player);
}

// Levels that unlock cards bring nothing else.
bool IsForNewLevel(const FreeClaim& call, const std::string& product)
{
    if (!Holds(call.configuration.commerce.LevelUpProductsStoreKey, product)) return false;
    const GameConfig& game = call.configuration.game;
    const auto unlocksCard = [&](int32_t level) {
        return game.lockedContent && std::ranges::any_of(*game.lockedContent, [&](const LockedContentConfig& content) {
                   return content.level == level &&
                          std::ranges::find(call.configuration.cards, content.item.value_or(""), &Card::name) !=
                              call.configuration.cards.end();
               });
    };
    int64_t experience = 0;
    for (const LevelConfig& level : game.levels.value_or(std::vector<LevelConfig>())) {
        const bool isReached = experience > 0 && experience <= call.experience;
        experience += level.deltaXP;
        if (isReached && !unlocksCard(level.level) &&
            call.books.Claim(call.player, "level up " + product, std::to_string(level.level), call.now))
            return true;
    }
    return false;
}

// As the client finds it: the one that is configured, or else the catalogue's first for tasks.
std::string RewardForTask(const Configuration& configuration, const OptionalText& configured)
{
    if (configured && configuration.catalogue->Find(*configured)) return *configured;
    for (const auto& product : configuration.catalogue->GetProducts())
        if (product->name.starts_with(configuration.commerce.DailyQuestPrefix)) return product->name;
    return "";
}

// Tasks of the day come again after some hours, or with the next day, which begins at midnight, UTC.
int64_t NextDueTime(const GameConfig& game, size_t place, int64_t claimed)
{
    if (game.overrideDaily) return (claimed / Times::MillisecondsPerDay + 1) * Times::MillisecondsPerDay;
    const auto hours = game.hoursUntilNextDailyChallengeList.value_or(std::vector<int32_t>());
    const int64_t pause = hours.empty() ? game.hoursUntilNextDailyChallenge : hours[std::min(place, hours.size() - 1)];
    // The client's clock follows the backend's, but a little may be lost on the way.
    return claimed + pause * Times::MillisecondsPerHour - Times::MillisecondsPerMinute;
}

bool IsForTask(const FreeClaim& call, const std::string& product)
{
    if (product == call.configuration.commerce.DailyTutorialQuestFinal)
        return call.books.Claim(call.player, "first task", "", call.now);
    const ProductConfig& configured = call.configuration.products;
    const std::string rewards[] = {RewardForTask(call.configuration, configured.shortDailyQuestRewardProduct),
                                   RewardForTask(call.configuration, configured.longDailyQuestRewardProduct)};
    for (size_t place = 0; place < std::size(rewards); ++place) {
        if (product != rewards[place]) continue;
        const bool isSecond = place > 0 && product == rewards[0]; // both tasks bring it, and either may come first
        const std::string rule = TaskRule + product + (isSecond ? " again" : "");
        const int64_t claimed = call.books.GetLatestClaim(call.player, rule, call.now);
        if (call.now >= NextDueTime(call.configuration.game, isSecond ? 0 : place, claimed) &&
            call.books.Claim(call.player, rule, std::to_string(call.now), call.now))
            return true;
    }
    return false;
}

bool IsGift(const FreeClaim& call, const std::string& product)
{
    // The dates are those of the player's own clock, wherever they live.
    constexpr int64_t largestUtcOffset = 14 * Times::MillisecondsPerHour;
    return std::ranges::any_of(call.configuration.gifts.gifts, [&](const OneTimeGift& gift) {
        const auto start = ReadDate(gift.startDate.value_or("")), end = ReadDate(gift.endDate.value_or(""));
        return gift.giftProductKey == product && start && end && call.now >= *start - largestUtcOffset &&
               call.now <= *end + largestUtcOffset &&
               call.books.Claim(call.player, "gift", gift.uniqueGiftKey.value_or(product), call.now);
    });
}

// The first friend brings the first reward; the last reward comes again for every further one.
bool IsForFriend(const FreeClaim& call, const std::string& product)
{
    const std::string& prefix = call.configuration.commerce.InviteFriendRewardPrefix;
    if (!product.starts_with(prefix)) return false;
    const int64_t invited = call.books.CountClaims(call.player, InvitedFriendsRule);
    std::string reward;
    for (int64_t number = 1; number <= invited; ++number) {
        const std::string next = prefix + std::to_string(number);
        if (call.configuration.catalogue->Find(next)) reward = next;
        if (reward == product && call.books.Claim(call.player, "friend", std::to_string(number), call.now)) return true;
    }
    return false;
}

// ---- tournaments ----

bool IsFirstEntryFree(const TournamentTier& tier) { return tier.firstEntryFree || tier.entryFeeProduct.empty(); }

// The rooms have seen so many wins, or all but one: a connection that breaks can leave a result with the player alone.
bool HasWon(const FreeClaim& call, int64_t matches)
{
    return call.books.CountClaims(call.player, TournamentWinRule) >= matches - 1;
}

bool TakeEntry(const FreeClaim& call, const TournamentTier& tier, int32_t year)
{
    const std::string rule = "run " + tier.id;
    const int64_t paid = call.books.CountClaims(call.player, TournamentEntryRule + tier.entryFeeProduct);
    for (int64_t entry = 1; entry <= paid; ++entry)
        if (call.books.Claim(call.player, rule, std::to_string(entry), call.now)) return true;
    return IsFirstEntryFree(tier) && call.books.Claim(call.player, rule, "free " + std::to_string(year), call.now);
}

// Each entry pays one prize of the ladder, and each win counts for one. Players who have entered are paid, however
// late.
bool IsPrizeOfRun(const FreeClaim& call, const std::string& product)
{
    for (const Tournament& tournament : call.configuration.tournaments.tournaments)
        for (const TournamentTier& tier : tournament.tournamentTiers) {
            if (!tier.rewardProducts) continue;
            const auto prize = std::ranges::find(*tier.rewardProducts, product);
            const int64_t wins = prize - tier.rewardProducts->begin();
            if (prize == tier.rewardProducts->end() || !HasWon(call, wins) ||
                !TakeEntry(call, tier, tournament.GetSeason(call.now).year))
                continue;
            for (int64_t win = 0; win < wins; ++win)
                call.books.DeleteLatestClaim(call.player, TournamentWinRule);
            return true;
        }
    return false;
}

// Each number of wins gives its prize once a year, to players who have taken part. Several may give the same one: the
// highest is used up first, since fewer wins are enough for the others.
bool IsPrizeOfYear(const FreeClaim& call, const std::string& product)
{
    struct Record {
        size_t wins;
        std::string rule;
        std::string item;
    };
    std::vector<Record> records;
    for (const Tournament& tournament : call.configuration.tournaments.tournaments) {
        const std::string rule = "record " + std::to_string(tournament.GetSeason(call.now).year);
        const auto add = [&](const ProductsByWins& products, const std::string& where) {
            for (size_t wins = 0; products && wins < products->size(); ++wins)
                if ((*products)[wins] == product && HasWon(call, static_cast<int64_t>(wins)))
                    records.push_back({wins, rule, where + " " + std::to_string(wins)});
        };
        bool takesPart = false;
        for (const TournamentTier& tier : tournament.tournamentTiers) {
            if (!IsFirstEntryFree(tier) &&
                call.books.CountClaims(call.player, TournamentEntryRule + tier.entryFeeProduct) == 0)
                continue;
            takesPart = true;
            add(tier.oneTimeProducts, tier.id);
        }
        if (takesPart) add(tournament.overallOneTimeRewards, "whole " + tournament.tournamentTiers.front().id);
    }
    std::ranges::sort(records, std::greater(), &Record::wins);
    return std::ranges::any_of(records, [&](const Record& record) {
        return call.books.Claim(call.player, record.rule, record.item, call.now);
    });
}

constexpr bool (*Rules[])(const FreeClaim&, const std::string& product) = {
    &IsOfStartSet, &IsPickedFromPack, &IsForNewLevel, &IsForTask, &IsGift, &IsForFriend, &IsPrizeOfRun, &IsPrizeOfYear,
};

} // namespace

bool ClaimFreeProduct(const FreeClaim& call, const CommerceProduct& product)
{
    return std::ranges::any_of(Rules, [&](auto* rule) { return rule(call, product.name); });
}
