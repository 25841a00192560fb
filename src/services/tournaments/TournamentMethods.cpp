#include "services/tournaments/TournamentMethods.h"

#include "platform/log/Debug.h"
#include "platform/objects/Scenes.h"
#include "platform/text/Guid.h"
#include "services/Methods.h"
#include "services/analytics/AnalyticsManager.h"
#include "services/boosters/BoosterLoader.h"
#include "services/commerce/Advance.h"
#include "services/commerce/CommerceHelper.h"
#include "services/commerce/CommerceMethods.h"
#include "services/commerce/Purchases.h"
#include "services/player/UserMethods.h"
#include "services/settings/ConfigDocument.h"
#include "services/tournaments/TournamentHelper.h"

#include <algorithm>

namespace {

const ConfigDocument<std::optional<TournamentConfig>> s_config("TournamentConfig1");
const WorldValue<Event<const TournamentTier&>> s_onTryingToJoin;
const WorldValue<Event<>> s_onRunChanged;
const WorldValue<std::optional<int32_t>> s_unpaidFee; // the currency of a fee for which the player had too little money
constexpr bool IncludeClaimed = true, OnlyUnclaimed = false; // for `ShouldWaitForResponse`
constexpr bool SaveNow = true, SaveLater = false;            // for `UpdateHighestWinTournament`
constexpr const char* LegacyRunKey = "tournamentLocalData";  // a run that an earlier version of the game has stored

// ---- what the player gets before the backend has answered ----
//
// Each `Advance` has a function that is called if the backend refuses, with the text that was passed to `MakeMemo`.

// The run at the moment when a prize is claimed. Stored with the request, to restore the run if the backend refuses.
struct RunRecord {
    std::string tier;
    OptionalText run;
    int32_t wins = 0;
    int32_t losses = 0;
    TWUserState::List highestWins;
    FIELDS(RunRecord, tier, run, wins, losses, highestWins)

    static std::string OfCurrentRun()
    {
        const TWUserState& state = UserMethods::PlayerState();
        return WriteJson(RunRecord{state.ActiveTournamentTier, state.TournamentUUID, state.TournamentWins,
                                   state.TournamentLosses, state.TournamentHighestWins});
    }
};

void SaveRun()
{
    UserMethods::UpdatePlayerState();
    (*s_onRunChanged)();
}

// Whether the backend has refused a reward only because the player has it already, or can't have it.
bool IsGivenOrNotDue(Purchases::Answer answer)
{
    return answer == Purchases::Answer::NotDue || answer == Purchases::Answer::AlreadyOwned;
}

// A run whose fee isn't paid yet. If the player has too little money, the run ends again.
const Advance s_entry("run", Advance::Retries::UntilAnswered, [](const std::string& run, const auto& refusal) {
    const TWUserState& state = UserMethods::PlayerState();
    if (refusal.answer != Purchases::Answer::TooLittleMoney || state.ActiveTournamentTier.empty() ||
        state.TournamentUUID != run)
        return;
    TournamentMethods::ResetTournament();
    s_unpaidFee = refusal.currency;
    SaveRun();
});

// The prize of a run. If the backend refuses it, the run is restored.
const Advance s_prize("prize", Advance::Retries::UntilAnswered, [](const std::string& runRecord, const auto& refusal) {
    TWUserState& now = UserMethods::PlayerState();
    const bool hasNextRun = !now.ActiveTournamentTier.empty();
    if (IsGivenOrNotDue(refusal.answer) || hasNextRun) return;
    const auto before = ReadJson<RunRecord>(runRecord).value();
    now.ActiveTournamentTier = before.tier;
    now.TournamentUUID = before.run;
    now.TournamentWins = before.wins;
    now.TournamentLosses = before.losses;
    SaveRun();
});

// A reward that is given once a year. If the backend refuses it, the player can claim it again while the run still has
// the same number of wins.
const Advance s_yearly("once", Advance::Retries::UntilAnswered, [](const std::string& runRecord, const auto& refusal) {
    TWUserState& now = UserMethods::PlayerState();
    const auto before = ReadJson<RunRecord>(runRecord).value();
    if (IsGivenOrNotDue(refusal.answer) || now.TournamentUUID != before.run || now.TournamentWins != before.wins)
        return;
    now.TournamentHighestWins = before.highestWins;
    SaveRun();
});

// A card that was recharged during a run. If the backend refuses that, the card is used up again.
const Advance s_recharge("recharge", Advance::Retries::UntilAnswered, [](const std::string& runAndCard, const auto&) {
    const size_t end = runAndCard.find(' '); // between the run's id and the card's name
    const auto card = BoosterLoader::Instance()->GetBoosterWithName(runAndCard.substr(end + 1));
    if (!card || UserMethods::PlayerState().TournamentUUID != runAndCard.substr(0, end)) return;
    TournamentMethods::SetBoosterAsConsumed(*card);
    (*s_onRunChanged)();
});

// Whether the product contains random cards, which only the backend knows.
bool HasDrawnCards(const CommerceProduct& product)
{
    if (product.type != CommerceMethods::BUNDLE) return false;
    if (TournamentHelper::IsRandomCardBundle(product.name)) return true;
    return product.bundleConfig && std::ranges::any_of(product.bundleConfig->bundleEntries, [](const auto& entry) {
               return TournamentHelper::IsRandomCardBundle(entry.productName);
           });
}

// Collects the answers to one claim, and calls the receiver with the last of them.
struct Prizes {
    TournamentRewards rewards; // without those that were refused
    TournamentMethods::BundleReceiver receiver;
    size_t awaited;                                                 // how many answers are still to come
    std::shared_ptr<CommerceConsumeBundleResponse> reply = nullptr; // null until something was bought

    void AddAnswer(const CommerceProduct& product, bool isBought, const std::vector<ItemWithProduct>& awarded)
    {
        if (isBought) {
            if (!reply) reply = std::make_shared<CommerceConsumeBundleResponse>();
            std::ranges::copy(awarded, std::back_inserter(reply->awardedProducts));
            if (product.type != CommerceMethods::BUNDLE) // `awarded` lists only what was in a bundle
                reply->awardedProducts.push_back({std::make_shared<CommerceProduct>(product), 1});
        } else {
            std::erase_if(rewards, [&](const auto& reward) { return reward.m_parentProduct == product.name; });
        }
        if (--awaited > 0) return;
        receiver(reply ? TournamentMethods::PredictResponseProducts(rewards, /*bundlesToPurchase=*/{}, reply)
                       : nullptr);
    }
};

// Buys the products that contain the `rewards`. With `waitsForAnswer`, calls `receiver` once, with all that was bought.
// Otherwise the caller tells the receiver at once what to expect, and `Claim` calls the receiver only if something is
// refused.
void Claim(const std::vector<TournamentMethods::Product>& products, const TournamentRewards& rewards,
           bool waitsForAnswer, const TournamentMethods::BundleReceiver& receiver, const OstrelConnector::Memo& memo)
{
    const auto prizes = std::make_shared<Prizes>(Prizes{rewards, receiver, products.size()});
    for (const TournamentMethods::Product& product : products) {
        CommerceMethods::LocalPredictionOfInventory(*product); // the player owns it before the backend has answered
        const auto answered = [=](Purchases::Answer answer, const std::vector<ItemWithProduct>& awarded) {
            const bool isBought = answer == Purchases::Answer::Bought,
                       isRefused = !isBought && !IsGivenOrNotDue(answer);
            if (isRefused) CommerceMethods::LocalPredictionSellItem(*product, 1); // takes it away again
            if (receiver && waitsForAnswer)
                prizes->AddAnswer(*product, isBought, awarded);
            else if (receiver && isRefused)
                receiver(nullptr);
        };
        Purchases::Claim(*product, answered, memo);
    }
}

} // namespace

void TournamentMethods::Init() { s_config.Init(); }

std::optional<TournamentConfig> TournamentMethods::GetConfig() { return s_config.Read(); }

std::shared_ptr<const TournamentConfig> TournamentMethods::GetTournamentConfig()
{
    const auto config = s_config.Share(); // the returned pointer shares its ownership
    return *config ? std::shared_ptr<const TournamentConfig>(config, &**config) : nullptr;
}

TournamentMethods::Tournaments TournamentMethods::GetAllTournaments()
{
    Tournaments tournaments;
    if (const auto config = GetTournamentConfig())
        for (const Tournament& tournament : config->tournaments)
            tournaments.emplace_back(config, &tournament);
    return tournaments;
}

std::shared_ptr<TournamentData> TournamentMethods::GetCachedTournament()
{
    return Methods::Persistence()->Get<TournamentData>(LegacyRunKey);
}

void TournamentMethods::SaveTournamentData(const std::shared_ptr<TournamentData>& record)
{
    Methods::Persistence()->Put(LegacyRunKey, record);
}

Event<const TournamentTier&>& TournamentMethods::OnTryingToJoinTournament() { return *s_onTryingToJoin; }
void TournamentMethods::TryingToJoinTier(const TournamentTier& tier) { (*s_onTryingToJoin)(tier); }

void TournamentMethods::ResetTournament()
{
    TWUserState& state = UserMethods::PlayerState();
    state.TournamentLosses = 0;
    state.TournamentWins = 0;
    state.TournamentBoosterUsages.clear();
    state.ActiveTournamentTier.clear();
    state.TournamentUUID = NewGuid(); // the id of the next run
}

void TournamentMethods::EnterTournament(const TournamentTier& tier)
{
    ResetTournament();
    UserMethods::PlayerState().ActiveTournamentTier = tier.id;
    UserMethods::UpdatePlayerState();
    AnalyticsManager::TrackEnterTournament();
}

void TournamentMethods::PayFee(const CommerceProduct& fee)
{
    Purchases::Buy(fee, fee.prices.front(), /*count=*/1, /*receiver=*/nullptr,
                   s_entry.MakeMemo(UserMethods::PlayerState().TournamentUUID.value_or("")));
}

std::optional<int32_t> TournamentMethods::GetUnpaidFee() { return *s_unpaidFee; }
void TournamentMethods::ForgetUnpaidFee() { s_unpaidFee = std::nullopt; }
Event<>& TournamentMethods::OnRunChanged() { return *s_onRunChanged; }

bool TournamentMethods::ClaimTournament(const TournamentTier& tier, BundleReceiver receiverBundle)
{
    const int32_t wins = UserMethods::PlayerState().TournamentWins;
    const bool hasEntry = tier.rewardProducts && wins < std::ssize(*tier.rewardProducts);
    const Product product = hasEntry ? CommerceMethods::GetProductWithName((*tier.rewardProducts)[wins]) : nullptr;
    const TournamentRewards rewards = TournamentHelper::GetRewardsForTier(tier, wins).value_or(TournamentRewards());
    const bool waitsForAnswer = ShouldWaitForResponse(rewards, IncludeClaimed);
    const std::vector<Product> bought = product ? std::vector{product} : std::vector<Product>();
    Claim(bought, rewards, waitsForAnswer, receiverBundle, s_prize.MakeMemo(RunRecord::OfCurrentRun()));
    UpdateHighestWinTournament(tier, SaveLater);
    ResetTournament();
    UserMethods::UpdatePlayerState();
    if (!waitsForAnswer && receiverBundle) receiverBundle(PredictResponseProducts(rewards, bought, nullptr));
    return product != nullptr;
}

bool TournamentMethods::ClaimOneTimeRewardTournament(TournamentRewards& productsToClaim, const TournamentTier& tier,
                                                     BundleReceiver receiverBundle)
{
    const bool waitsForAnswer = ShouldWaitForResponse(productsToClaim, OnlyUnclaimed);
    std::vector<Product> bought;
    for (TournamentReward& reward : productsToClaim) {
        if (std::exchange(reward.m_claimed, true)) continue;
        Product product = CommerceMethods::GetProductWithName(reward.m_parentProduct);
        // A bundle gives all of its rewards at once.
        if (product && std::ranges::find(bought, product) == bought.end()) bought.push_back(std::move(product));
    }
    Claim(bought, productsToClaim, waitsForAnswer, receiverBundle, s_yearly.MakeMemo(RunRecord::OfCurrentRun()));
    UpdateHighestWinTournament(tier, SaveNow);
    if (!waitsForAnswer && receiverBundle) receiverBundle(PredictResponseProducts(productsToClaim, bought, nullptr));
    return true;
}

bool TournamentMethods::ShouldWaitForResponse(const TournamentRewards& rewards, bool ignoreClaimed)
{
    return std::ranges::any_of(rewards, [&](const TournamentReward& reward) {
        // `ignoreClaimed` ignores the mark, not the reward: claimed rewards then count as well.
        if (reward.m_claimed && !ignoreClaimed) return false;
        const Product parent = CommerceMethods::GetProductWithName(reward.m_parentProduct);
        return parent && HasDrawnCards(*parent);
    });
}

std::shared_ptr<CommerceConsumeBundleResponse>
TournamentMethods::PredictResponseProducts(const TournamentRewards& productsToClaim,
                                           const std::vector<Product>& bundlesToPurchase,
                                           std::shared_ptr<CommerceConsumeBundleResponse> responseFromServer)
{
    const auto add = [](CommerceConsumeBundleResponse& response, const std::string& name, int32_t count) {
        const Product product = CommerceMethods::GetProductWithName(name);
        if (product) response.awardedProducts.push_back({std::make_shared<CommerceProduct>(*product), count});
    };
    if (responseFromServer) {
        for (const TournamentReward& reward : productsToClaim)
            if (reward.m_rewardType == RewardType::TileBack && !CommerceHelper::IsUserOwningProduct(reward.m_product))
                add(*responseFromServer, reward.m_parentProduct, reward.m_totalAmount);
        return responseFromServer;
    }
    auto prediction = std::make_shared<CommerceConsumeBundleResponse>();
    for (const Product& product : bundlesToPurchase) {
        if (product->type != CommerceMethods::BUNDLE)
            add(*prediction, product->name, 1);
        else if (product->bundleConfig)
            for (const auto& entry : product->bundleConfig->bundleEntries)
                add(*prediction, entry.productName, entry.amount);
    }
    return prediction;
}

void TournamentMethods::UpdateHighestWinTournament(const TournamentTier& tier, bool updateState)
{
    TWUserState& state = UserMethods::PlayerState();
    std::vector<TournamentHighestWins> records = state.ConvertedTournamentHighestWins();
    const std::string id = TournamentHelper::GetRecordId(tier);
    const auto record = std::ranges::find(records, id, &TournamentHighestWins::tournamentId);
    if (record == records.end())
        records.push_back({state.TournamentWins, id}); // even without a win: the year's free run is used up
    else if (record->highestWin < state.TournamentWins)
        record->highestWin = state.TournamentWins;
    else
        return;
    state.SetTournamentHighestWins(records);
    if (updateState) UserMethods::UpdatePlayerState();
}

bool TournamentMethods::IsBoosterLocked(const Booster& booster)
{
    const std::string& name = booster.boosterInternalName;
    const std::vector<std::string>& usages = UserMethods::PlayerState().TournamentBoosterUsages;
    return !BoosterLoader::Instance()->IsStartBooster(name) && std::ranges::find(usages, name) != usages.end();
}

void TournamentMethods::SetBoosterAsConsumed(const Booster& booster)
{
    const std::string& name = booster.boosterInternalName;
    if (BoosterLoader::Instance()->IsStartBooster(name) || IsBoosterLocked(booster)) return;
    UserMethods::PlayerState().TournamentBoosterUsages.push_back(name);
    UserMethods::UpdatePlayerState();
}

TournamentMethods::Product TournamentMethods::GetProductForBooster(RarityLevel rarity)
{
    const std::vector<std::string>& recharges = CommerceMethods::CommerceConfig().TournamentBoosterRechargeIds;
    const size_t index = rarity == RarityLevel::Rare ? 1 : rarity == RarityLevel::Epic ? 2 : 0; // ordered by rarity
    return index < recharges.size() ? CommerceMethods::GetProductWithName(recharges[index]) : nullptr;
}

int32_t TournamentMethods::CostOfRecharge(RarityLevel rarity)
{
    const Product product = GetProductForBooster(rarity);
    return product && !product->prices.empty() ? static_cast<int32_t>(product->prices.front().amount) : 0;
}

bool TournamentMethods::CanAffordRechargePurchase(const Booster& booster)
{
    const Product product = GetProductForBooster(booster.rariry);
    return product && !product->prices.empty() &&
           CommerceMethods::CanAffordProduct(*product, product->prices.front().GetCurrencyId(), /*amountOfProducts=*/1);
}

// Makes the card playable before the backend has answered, since a later run of the game may get the answer, and the
// product doesn't name the card.
void TournamentMethods::BuyRechargeProduct(const Booster& booster, Purchases::Receiver receiver)
{
    if (!CanAffordRechargePurchase(booster)) return receiver(Purchases::Answer::TooLittleMoney);
    const Product product = GetProductForBooster(booster.rariry);
    const auto answered = [name = booster.boosterInternalName, receiver = std::move(receiver)](auto answer) {
        if (answer == Purchases::Answer::Bought) AnalyticsManager::TrackTournamentRechargeBooster(name);
        receiver(answer);
    };
    Purchases::Buy(*product, product->prices.front(), /*count=*/1, answered,
                   s_recharge.MakeMemo(UserMethods::PlayerState().TournamentUUID.value_or("") + " " +
                                       booster.boosterInternalName));
    std::erase(UserMethods::PlayerState().TournamentBoosterUsages, booster.boosterInternalName);
    UserMethods::UpdatePlayerState();
}
