#include "connector/Times.h"
#include "services/Methods.h"
#include "services/boosters/BoosterLoader.h"
#include "services/commerce/CommerceHelper.h"
#include "services/commerce/CommerceMethods.h"
#include "services/commerce/EnergyMethods.h"
#include "services/player/CommonHelper.h"
#include "services/player/UserMethods.h"
#include "services/settings/GameConfigMethods.h"

#include <algorithm>
#include <map>
#include <memory>
#include <string>
#include <utility>

using namespace OstrelConnector;

namespace {

constexpr int64_t ForEver = -1; // as the end or the days of a period without advertising

std::vector<Item>* Inventory()
{
    const auto player = UserMethods::Player();
    return player && player->inventory ? &*player->inventory : nullptr;
}

// Returns a copy, since the caller may change the inventory while it goes through the items.
std::vector<Item> OwnedItemsOfKind(const std::string& prefix)
{
    std::vector<Item> items;
    if (const auto* inventory = Inventory())
        std::ranges::copy_if(*inventory, std::back_inserter(items),
                             [&](const Item& item) { return item.count > 0 && item.name.starts_with(prefix); });
    return items;
}

// How many of each item the player has used up, though the backend may still count them as owned. Stored on this
// device.
struct UsedItems {
    std::string key = "usedItems" + std::to_string(UserMethods::Player()->userId);
    std::shared_ptr<std::map<std::string, int32_t>> counts =
        Methods::Persistence()->Get(key, std::make_shared<std::map<std::string, int32_t>>());

    void Set(const std::string& item, int32_t count) const
    {
        if (count > 0)
            (*counts)[item] = count;
        else
            counts->erase(item);
        Methods::Persistence()->Put(key, counts);
    }
};

} // namespace

void CommerceMethods::LocalPredictionSellItem(const CommerceProduct& product, int32_t amountToConsume)
{
    std::vector<Item>* inventory = Inventory();
    if (!inventory) return;
    const auto owned = std::ranges::find(*inventory, product.name, &Item::name);
    if (owned != inventory->end()) owned->count -= amountToConsume;
}

void CommerceMethods::LocalPredictionOfInventory(const CommerceProduct& productToAdd)
{
    if ((productToAdd.type == CONSUMABLE || productToAdd.type == ONETIME) && Inventory())
        UserMethods::AddLocallyToInventory(productToAdd.name);
}

void CommerceMethods::SyncWalletAndInventory(const WalletAndInventoryUpdateResponse& wallet)
{
    if (const auto player = UserMethods::Player()) {
        player->inventory = wallet.newInventory;
        UserMethods::PersistPlayer(player);
    }
    if (wallet.newBalances) UpdateWalletsFromServer(*wallet.newBalances);
}

bool CommerceMethods::AddToNewlyUnlocked(const CommerceProduct& product, int32_t newCopies)
{
    const std::string& prefix = CommerceConfig().BoosterPrefix;
    const std::vector<Item>* inventory = Inventory();
    if (!product.name.starts_with(prefix) || !inventory) return false;
    const auto owned = std::ranges::find(*inventory, product.name, &Item::name);
    if (owned != inventory->end() && owned->count > newCopies) return false; // the player had the card before
    const std::string booster = product.name.substr(prefix.size());
    const auto& startBoosters = CommerceConfig().StartBoosters;
    if (std::ranges::find(startBoosters, booster) != startBoosters.end()) return false;
    std::vector<std::string>& unlocked = UserMethods::PlayerState().NewlyUnlockedBoosters;
    if (std::ranges::find(unlocked, booster) != unlocked.end()) return false;
    unlocked.push_back(booster);
    UserMethods::UpdatePlayerState();
    return true;
}

bool CommerceMethods::AddToPurchaseHistory(const CommerceProduct& product)
{
    if (!product.name.starts_with(CommerceConfig().BoosterPrefix)) return false;
    std::vector<std::string>& latest = UserMethods::PlayerState().LastPurchasedBoosters;
    latest.insert(latest.begin(), product.name);
    // So many of the last cards are left out when the backend draws new ones.
    const int32_t kept = std::max(0, GameConfigMethods::GetGameConfig().boosterGraylistSize);
    latest.resize(std::min<size_t>(latest.size(), kept));
    return true;
}

// "AddFree" stands for "free of advertisements".
void CommerceMethods::PurchaseAddFree(const CommerceProduct& product)
{
    int64_t& end = UserMethods::PlayerState().AdsFreeTimestamp;
    if (end == ForEver) return;
    const int32_t days = CommerceHelper::DaysProductIsRemovingAds(product);
    const int64_t newEnd =
        days == ForEver ? ForEver : CommonHelper::GetCurrentServerTicks() + days * Times::TicksPerDay;
    if (newEnd != ForEver && newEnd <= end) return; // never shortens the current period
    end = newEnd;
    UserMethods::UpdatePlayerState();
}

void CommerceMethods::CheckAdsFree()
{
    for (const Item& item : OwnedItemsOfKind(CommerceConfig().AdsFreeProductName)) {
        const Product product = GetProductWithName(item.name);
        if (!product || product->prices.empty()) continue;
        PurchaseAddFree(*product);
        ConsumeProduct(*product, item.count, product->prices.front().currency, nullptr); // uses the items up
    }
}

bool CommerceMethods::IsUnlimitedEnergyProduct(const CommerceProduct& product)
{
    return product.name == CommerceConfig().UnlimitedEnergySmall || product.name == CommerceConfig().UnlimitedEnergyBig;
}

void CommerceMethods::PurchaseUnlimitedEnergy(const CommerceProduct& product)
{
    const int32_t hours = CommerceHelper::GetEnergyConfig(product.config).value_or(UnlimitedEnergyConfig()).time;
    const int64_t end = CommonHelper::GetCurrentServerTicks() + hours * Times::TicksPerHour;
    TWUserState& state = UserMethods::PlayerState();
    if (state.UnlimitedEnergyTimestamp < end) {
        state.UnlimitedEnergyTimestamp = end;
        constexpr int32_t Small = 1, Big = 2;
        state.UnlimitedEnergyType = product.name == CommerceConfig().UnlimitedEnergySmall ? Small : Big;
        UserMethods::UpdatePlayerState();
    }
    EnergyMethods::OnEnergyChanged()();
}

// The game may end before the backend knows that an item was used up. At the next start the item is still in the
// inventory, but its energy isn't given again.
void CommerceMethods::CheckAddEnergy()
{
    const std::vector<Item>* inventory = Inventory();
    if (!inventory) return;
    const UsedItems used;
    for (const auto& [name, count] : std::map(*used.counts)) // a copy, since `Set` removes entries
        if (std::ranges::find(*inventory, name, &Item::name) == inventory->end())
            used.Set(name, 0); // the backend has removed the item
    for (const Item& item : OwnedItemsOfKind(CommerceConfig().AddEnergyProductName)) {
        const Product product = GetProductWithName(item.name);
        if (!product || product->prices.empty()) continue;
        const int32_t usedBefore = (*used.counts)[item.name];
        used.Set(item.name, item.count);
        if (item.count > usedBefore) EnergyMethods::RefillEnergyAmount(item.count - usedBefore, /*withOverShoot=*/true);
        ConsumeProduct(*product, item.count, product->prices.front().currency,
                       [used, name = item.name](const auto& reply, const auto&) {
                           if (reply) used.Set(name, 0);
                       });
    }
}
