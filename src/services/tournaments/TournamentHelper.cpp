/*
 * Works out which tournament and tier the player's run belongs to, whether the run is over, and
 * which rewards a number of wins brings. The methods keep no state of their own but read the
 * player's state, the tournament configuration and the product catalogue. The best run of a tier
 * and year is stored under the id from `GetRecordId`, and that record decides whether a free entry
 * is left and which rewards are marked as claimed. A reward list starts with the product name for
 * a number of wins, which is looked up in the catalogue, unpacked if it is a bundle, and merged by
 * reward type. A claim must therefore read its rewards before the record is raised, or they come
 * out as claimed.
 */
#include "services/tournaments/TournamentHelper.h"

#include "connector/Times.h"
#include "platform/log/Debug.h"
#include "platform/text/Dates.h"
#include "services/commerce/CommerceHelper.h"
#include "services/commerce/CommerceMethods.h"
#include "services/player/CommonHelper.h"
#include "services/player/UserMethods.h"
#include "services/tournaments/TournamentMethods.h"
#include "ui/texts/Text.h"

#include <algorithm>

namespace {

// The channels run from 0 to 1, so byte values are divided by 255: 228 becomes about 0.89.
constexpr Color Pink{228 / 255.f, 31 / 255.f, 177 / 255.f, 1};
constexpr Color OrangeBrown{189 / 255.f, 92 / 255.f, 28 / 255.f, 1};

// Returns the name of the product for so many wins; null if there is none.
const std::string* NameAt(const ProductsByWins& products, int32_t wins)
{
    // The list is indexed by wins, so its first entry is for 0 wins. It may be shorter than the
    // tournament's `maxWins`, hence the check of the upper bound. The pointer refers into the list
    // itself and is valid only as long as the configuration that holds it.
    return products && wins >= 0 && wins < std::ssize(*products) && !(*products)[wins].empty() ? &(*products)[wins]
                                                                                               : nullptr;
}

// Adds a reward. All rewards of a type share one entry, which names the product of the first.
void Merge(TournamentRewards& rewards, TournamentReward reward)
{
    const auto same = std::ranges::find(rewards, reward.m_rewardType, &TournamentReward::m_rewardType);
    if (same == rewards.end())
        rewards.push_back(std::move(reward));
    else
        same->m_totalAmount += reward.m_totalAmount;
}

// Adds `count` pieces of a product. `parentProduct` is the bundle that contains the product, or the product itself.
void AddToRewards(const TournamentHelper::Product& product, const CommerceProduct& parentProduct, int32_t count,
                  TournamentRewards& rewards, bool claimed)
{
    if (!product) return Debug::LogWarning("Could not find tournament reward product");
    // For a product with an amount, the reward counts units and not pieces: 3 pieces of a product
    // worth 100 coins give 300. Without an amount, each piece counts as 1.
    const auto unit = static_cast<int32_t>(product->HasAmount() ? product->Amount() : 1);
    const RewardType type = TournamentHelper::GetRewardTypeFromProduct(*product);
    // A tile back that the player owns counts as claimed, wherever it came from.
    claimed |= type == RewardType::TileBack && CommerceHelper::IsUserOwningProduct(product->name);
    // The parent's name is kept because a claim buys the whole bundle, not the single product
    // inside it.
    Merge(rewards, {type, count * unit, product->name, parentProduct.name, claimed});
}

// Adds a product or, if it is a bundle with known contents, each of these. Only logs a product that is missing.
void AddRewardProduct(const TournamentHelper::Product& product, TournamentRewards& rewards, bool claimed)
{
    // A bundle of random cards stays one reward, since its contents aren't known yet. The empty
    // `CommerceProduct` only fills the reference parameter when the product is missing;
    // `AddToRewards` then returns before it reads it.
    if (!product || product->type != CommerceMethods::BUNDLE || !product->bundleConfig ||
        TournamentHelper::IsRandomCardBundle(product->name))
        return AddToRewards(product, product ? *product : CommerceProduct(), 1, rewards, claimed);
    // Unpacks one level only: an entry that is itself a bundle is added as a single reward.
    for (const auto& entry : product->bundleConfig->bundleEntries)
        AddToRewards(CommerceMethods::GetProductWithName(entry.productName), *product, entry.amount, rewards, claimed);
}

// Returns the tournament with this tier; null if the configuration doesn't have it any more. The pointer shares the
// ownership of the whole configuration.
std::shared_ptr<const Tournament> FindTournament(const std::string& tier)
{
    // An empty tier means that no run is active, so the configuration isn't even fetched.
    const auto config = tier.empty() ? nullptr : TournamentMethods::GetTournamentConfig();
    if (!config) return nullptr;
    for (const Tournament& tournament : config->tournaments)
        if (std::ranges::find(tournament.tournamentTiers, tier, &TournamentTier::id) !=
            tournament.tournamentTiers.end())
            return {config, &tournament};
    return nullptr;
}

} // namespace

// Looks only at the player's state. It stays true when the configuration has dropped the tier,
// while `GetActiveTournament` then returns null.
bool TournamentHelper::IsTournamentActive() { return !UserMethods::PlayerState().ActiveTournamentTier.empty(); }

std::shared_ptr<const Tournament> TournamentHelper::GetActiveTournament()
{
    return FindTournament(UserMethods::PlayerState().ActiveTournamentTier);
}

std::shared_ptr<const TournamentTier> TournamentHelper::GetActiveTournamentTier()
{
    const auto tournament = GetActiveTournament();
    if (!tournament) return nullptr;
    // The search can't fail, because `FindTournament` has just chosen this tournament by the same
    // tier id. The result shares the ownership held by `tournament`, so the tier stays valid after
    // that pointer is gone.
    return {tournament, &*std::ranges::find(tournament->tournamentTiers,
                                            UserMethods::PlayerState().ActiveTournamentTier, &TournamentTier::id)};
}

bool TournamentHelper::IsTournamentTierActive(const TournamentTier& tier)
{
    const auto active = GetActiveTournamentTier();
    return active && active->id == tier.id;
}

bool TournamentHelper::IsTournamentOver(const Tournament* tournament)
{
    const TWUserState& state = UserMethods::PlayerState();
    // The test for null must come first, as the others read the tournament. With `maxLosses` at 3,
    // the third loss ends the run.
    return !tournament || state.TournamentLosses >= tournament->maxLosses ||
           state.TournamentWins >= tournament->maxWins || tournament->HasTournamentEnded() ||
           !tournament->HasTournamentStarted(); // then the run is last year's
}

bool TournamentHelper::IsEntryFree(const TournamentTier& tier)
{
    // The year's first run leaves a record of its wins, even if there were none.
    return tier.entryFeeProduct.empty() || (tier.firstEntryFree && !GetTournamentHighestWins(tier));
}

std::string TournamentHelper::GetRecordId(const TournamentTier& tier)
{
    const int64_t now = CommonHelper::GetCurrentServerTime();
    const auto tournament = FindTournament(tier.id);
    // The season's year can differ from the calendar's. If a tournament ended in December 2024 and
    // its prize is claimed in January 2025, the tier "gold" still uses "gold_2024", so the claim
    // updates the record of the right year. The calendar year serves only for a tier that the
    // configuration doesn't have.
    return tier.GetPersistenceId(tournament ? tournament->GetSeason(now).year : YearOf(now));
}

std::optional<TournamentHighestWins> TournamentHelper::GetTournamentHighestWins(const TournamentTier& tier)
{
    const auto records = UserMethods::PlayerState().ConvertedTournamentHighestWins();
    const auto found = std::ranges::find(records, GetRecordId(tier), &TournamentHighestWins::tournamentId);
    // Returns a copy, because `records` is local to this call.
    return found == records.end() ? std::nullopt : std::optional(*found);
}

int32_t TournamentHelper::GetHighestWinForTier(const TournamentTier& tier)
{
    const auto record = GetTournamentHighestWins(tier);
    // A missing record and a record of no wins both give 0. Where the difference matters, as in
    // `IsEntryFree`, use `GetTournamentHighestWins`.
    return record ? record->highestWin : 0;
}

int32_t TournamentHelper::GetHighestWinForTournament(const Tournament& tournament)
{
    // Rewards of the whole tournament are given once in whichever tier, so the best record of all
    // tiers decides whether they are claimed.
    int32_t highest = 0;
    for (const TournamentTier& tier : tournament.tournamentTiers)
        highest = std::max(highest, GetHighestWinForTier(tier));
    return highest;
}

std::optional<TournamentRewards> TournamentHelper::GetRewardsForTier(const TournamentTier& tier, int32_t winLevel)
{
    if (!tier.rewardProducts) return {};
    TournamentRewards rewards;
    const std::string* name = NameAt(tier.rewardProducts, winLevel);
    // With a record of 5 wins, the levels from 0 to 5 are marked as claimed. A level without a
    // product, or with one that the catalogue lacks, gives an empty list rather than no value.
    if (const Product product = name ? CommerceMethods::GetProductWithName(*name) : nullptr)
        AddRewardProduct(product, rewards, GetHighestWinForTier(tier) >= winLevel);
    return rewards;
}

std::optional<TournamentRewards> TournamentHelper::GetOneTimeRewardsForWinLevel(const Tournament& tournament,
                                                                                const TournamentTier& tier, int32_t win)
{
    // Stays without a value if neither list names a product for this level. A name that the
    // catalogue doesn't know still gives a list, which may be empty.
    std::optional<TournamentRewards> rewards;
    if (const std::string* name = NameAt(tier.oneTimeProducts, win)) {
        rewards.emplace();
        if (const Product product = CommerceMethods::GetProductWithName(*name))
            AddRewardProduct(product, *rewards, GetHighestWinForTier(tier) >= win);
    }
    if (const std::string* name = NameAt(tournament.overallOneTimeRewards, win)) {
        if (!rewards) rewards.emplace();
        // Uses the record of the whole tournament, unlike the tier's rewards above. If this tier's
        // best is 2 wins and another's is 4, then at level 3 the tier's own reward is open but the
        // tournament's is claimed.
        AddRewardProduct(CommerceMethods::GetProductWithName(*name), *rewards,
                         GetHighestWinForTournament(tournament) >= win);
    }
    return rewards;
}

std::optional<std::map<int32_t, std::optional<TournamentRewards>>>
TournamentHelper::GetOneTimeRewardsForTier(const Tournament& tournament, const TournamentTier& tier)
{
    // The whole tournament's rewards count as well: everything that can be claimed is shown as a chest.
    if (!tier.oneTimeProducts && !tournament.overallOneTimeRewards) return {};
    std::map<int32_t, std::optional<TournamentRewards>> rewards;
    // Both ends count, so `maxWins` of 12 gives 13 entries. Levels without a reward are in the map
    // too, with no value.
    for (int32_t wins = 0; wins <= tournament.maxWins; ++wins)
        rewards[wins] = GetOneTimeRewardsForWinLevel(tournament, tier, wins);
    return rewards;
}

// The last parameter has no effect.
TournamentRewards TournamentHelper::GetTopPrizeIncludeOneTimes(const Tournament& tournament, const TournamentTier& tier,
                                                               bool)
{
    if (!tier.rewardProducts) return {};
    // The last entry is for the most wins: 13 entries give level 12. An empty list gives level -1,
    // which `NameAt` turns down, so the prize starts empty.
    TournamentRewards prize =
        GetRewardsForTier(tier, static_cast<int32_t>(tier.rewardProducts->size()) - 1).value_or(TournamentRewards());
    // Goes down from the most wins because `Merge` keeps the product of the first reward of each
    // type. The entry thus names the product of the top prize or, failing that, of the highest
    // level that has this type.
    for (int32_t wins = tournament.maxWins; wins >= 0; --wins)
        for (const TournamentReward& reward :
             GetOneTimeRewardsForWinLevel(tournament, tier, wins).value_or(TournamentRewards()))
            Merge(prize, reward);
    return prize;
}

bool TournamentHelper::CanUserClaimOneTimeReward(const Tournament& tournament, const TournamentTier& tier)
{
    const int32_t wins = UserMethods::PlayerState().TournamentWins;
    // Only a run better than the tier's record can claim: with a record of 3, a third win brings
    // nothing and a fourth opens level 4. Since a missing record counts as 0, the result is false
    // at 0 wins. Ask before `UpdateHighestWinTournament` raises the record.
    if (GetHighestWinForTier(tier) >= wins) return false;
    const auto rewards = GetOneTimeRewardsForWinLevel(tournament, tier, wins).value_or(TournamentRewards());
    // Something may be claimed already despite the new record, such as a tile back that the player
    // owns.
    return std::ranges::any_of(rewards, [](const TournamentReward& reward) { return !reward.m_claimed; });
}

// Returns the amount that players see. For a bundle of cards, it is the number of cards.
int32_t TournamentHelper::GetAmountOfReward(const TournamentReward& reward)
{
    const bool isMoney = reward.m_rewardType == RewardType::Coin || reward.m_rewardType == RewardType::Gem;
    const Product product = isMoney ? nullptr : CommerceMethods::GetProductWithName(reward.m_product);
    // `AddToRewards` has already multiplied by a product's own amount, so doing it here again
    // would count it twice. For a bundle, the total is still the number of bundles: 2 bundles of 5
    // cards show as 10. An unknown product shows its total as it stands.
    return product && !product->HasAmount() ? GetAmountFromProduct(*product, reward.m_totalAmount)
                                            : reward.m_totalAmount;
}

bool TournamentHelper::IsTournamentProductsFetched(const TournamentTier* tier)
{
    const auto isKnown = [](const std::string& name) {
        // An empty name stands for a level without a product, so it must not count as missing from
        // the catalogue.
        return name.empty() || CommerceMethods::GetProductWithName(name);
    };
    const auto areKnown = [&](const ProductsByWins& products) {
        return !products || std::ranges::all_of(*products, isKnown);
    };
    return tier && areKnown(tier->oneTimeProducts) && areKnown(tier->rewardProducts);
}

bool TournamentHelper::IsTournamentProductsFetched(const Tournament& tournament)
{
    return std::ranges::all_of(tournament.tournamentTiers,
                               [](const TournamentTier& tier) { return IsTournamentProductsFetched(&tier); });
}

bool TournamentHelper::ShowTournament(const Tournament& tournament)
{
    if (tournament.startDate.IsEmpty() || tournament.endDate.IsEmpty()) return true;
    // Comes before the test of the end date, so that a player can still reach the prize of a run
    // after the tournament has ended.
    if (std::ranges::any_of(tournament.tournamentTiers, IsTournamentTierActive)) return true;
    const int64_t now = CommonHelper::GetCurrentServerTime();
    if (tournament.GetEndDate() < now) return false;
    if (tournament.IsTournamentOpenForEntry()) return true;
    // The end has been ruled out above, so a tournament that isn't under way here is still to
    // come. With 5 days, it shows once its start is less than 5 days off. One that is under way
    // but closed for entry stays hidden from those who don't take part.
    return !tournament.HasTournamentStarted() &&
           now + tournament.daysBeforeToShow * Times::MillisecondsPerDay > tournament.GetStartDate();
}

bool TournamentHelper::IsRandomCardBundle(std::string_view productName)
{
    const CommerceConfig& config = CommerceMethods::CommerceConfig();
    return productName.starts_with(config.BigRandomCardPrefix) || productName.starts_with(config.SmallRandomCardPrefix);
}

RewardType TournamentHelper::GetRewardTypeFromProduct(const CommerceProduct& product)
{
    const CommerceConfig& config = CommerceMethods::CommerceConfig();
    const std::string& name = product.name;
    // `walletAmount` is read only if the product has an amount.
    const std::string currency = product.HasAmount() ? product.walletAmount->GetCurrencyId() : "";
    if (currency == CommerceMethods::CoinsCurrencyID) return RewardType::Coin;
    if (currency == CommerceMethods::GemsCurrencyID) return RewardType::Gem;
    // The card prefixes are tested before the type `BUNDLE`, or bundles of random cards would
    // count as plain bundles and lose their card sprite and colour.
    if (name.starts_with(config.BigRandomCardPrefix)) return RewardType::PremiumCard;
    if (name.starts_with(config.PremiumCardPackPickerPrefix)) return RewardType::PremiumCard;
    if (name.starts_with(config.SmallRandomCardPrefix)) return RewardType::CommonCard;
    if (name.starts_with(config.TilebackPrefix)) return RewardType::TileBack;
    if (product.type == CommerceMethods::BUNDLE) return RewardType::Bundle;
    if (name.starts_with(config.BoosterPrefix)) return RewardType::RandomCard;
    if (name == config.UnlimitedEnergyBig) return RewardType::UnlimitedEnergyBig;
    if (name == config.UnlimitedEnergySmall) return RewardType::UnlimitedEnergySmall;
    // `Merge` puts all products of this type into one entry, so a new kind of product needs its
    // own type to be listed separately.
    return RewardType::Unknown;
}

int32_t TournamentHelper::GetAmountFromProduct(const CommerceProduct& product, int32_t multiplier)
{
    if (product.type == CommerceMethods::BUNDLE) { // only its first entry counts
        const bool hasEntries = product.bundleConfig && !product.bundleConfig->bundleEntries.empty();
        // A bundle without entries gives 0, while a multiplier of 2 and a first entry of 5 give
        // 10.
        return hasEntries ? multiplier * product.bundleConfig->bundleEntries.front().amount : 0;
    }
    return product.HasAmount() ? multiplier * static_cast<int32_t>(product.Amount()) : 1;
}

std::string TournamentHelper::GetWordForWins(int32_t wins)
{
    // Only exactly 1 takes the singular; 0 wins take the plural.
    return Text(wins == 1 ? "tournament.active_view.win" : "tournament.active_view.wins");
}

std::string TournamentHelper::GetSpriteNameFromRewardType(RewardType type)
{
    switch (type) {
    case RewardType::Coin:
        return CommerceHelper::CoinCurrencyIcon;
    case RewardType::Gem:
        return CommerceHelper::GemCurrencyIcon;
    default:
        // Only coins and gems have an icon that differs from their stack; other types share the
        // stack's sprite.
        return GetStackSpriteNameFromRewardType(type);
    }
}

std::string TournamentHelper::GetStackSpriteNameFromRewardType(RewardType type)
{
    switch (type) {
    case RewardType::Coin:
        return "next_win_coins";
    case RewardType::Gem:
        return "onetime_gems";
    case RewardType::PremiumCard:
        return "onetime_premium";
    case RewardType::CommonCard:
        return "onetime_common";
    default:
        return "";
    }
}

Color TournamentHelper::GetColorFromRewardType(RewardType type)
{
    const bool isPink = type == RewardType::Gem || type == RewardType::PremiumCard || type == RewardType::CommonCard;
    return isPink ? Pink : OrangeBrown;
}
