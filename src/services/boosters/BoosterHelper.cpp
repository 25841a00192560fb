#include "services/boosters/BoosterHelper.h"

#include "services/boosters/BoosterLoader.h"
#include "services/commerce/CommerceHelper.h"
#include "services/commerce/CommerceMethods.h"
#include "services/player/UserMethods.h"

#include <algorithm>

using OstrelConnector::Item;

namespace {

BoosterHelper::Definitions FindBoosters(const std::vector<std::string>& names)
{
    BoosterHelper::Definitions boosters = BoosterLoader::Instance()->GetBoostersWithNames(names);
    std::erase(boosters, nullptr);
    return boosters;
}

} // namespace

bool BoosterHelper::IsUserOwningBooster(std::string_view boosterName)
{
    return CommerceHelper::IsUserOwningProduct(CommerceMethods::CommerceConfig().BoosterPrefix +
                                               std::string(boosterName));
}

int32_t BoosterHelper::GetAmountOfBoostersUserOwns()
{
    const auto player = UserMethods::Player();
    if (!player || !player->inventory) return 0;
    const std::string& prefix = CommerceMethods::CommerceConfig().BoosterPrefix;
    return static_cast<int32_t>(
        std::ranges::count_if(*player->inventory, [&](const Item& item) { return item.name.starts_with(prefix); }));
}

std::optional<Item> BoosterHelper::GetBoosterItemFromInventory(const Booster& booster)
{
    const auto player = UserMethods::Player();
    if (!player || !player->inventory) return {};
    const auto found = std::ranges::find(
        *player->inventory, CommerceMethods::CommerceConfig().BoosterPrefix + booster.boosterInternalName, &Item::name);
    return found == player->inventory->end() ? std::nullopt : std::optional(*found);
}

bool BoosterHelper::IsBoosterInHand(const Booster& booster)
{
    if (!UserMethods::Player()) return false;
    // Also repairs the stored selection, if it has unknown or too few cards.
    const Definitions selected = UserMethods::PlayerState().ConvertedSelectedBoosters();
    return std::ranges::any_of(selected, [&](const Definition& other) { return *other == booster; });
}

BoosterHelper::Definitions BoosterHelper::GetSelectedBoosters(BoosterSelectType selectType)
{
    if (selectType == BoosterSelectType::Tournament) return {}; // their hand isn't saved: see `GetSelectedHand`
    return UserMethods::PlayerState().ConvertedSelectedBoosters();
}

std::vector<std::string>& BoosterHelper::GetSelectedHand(BoosterSelectType selectType)
{
    TWUserState& state = UserMethods::PlayerState();
    // "Local" is the hand that the player is choosing on this device: it isn't stored with the document.
    return selectType == BoosterSelectType::Tournament ? state.SelectedBoostersTournamentLocal
                                                       : state.GetSelectedBoostersLocal();
}

// The tutorial's pack always gives one of these cards.
BoosterHelper::Definitions BoosterHelper::GetTurorialBoosterSelection()
{
    return FindBoosters({"bonus_rain", "discard", "any_tile"});
}

// The tutorial's pack also shows these cards, but never gives them.
BoosterHelper::Definitions BoosterHelper::GetTurorialBoosterFill()
{
    return FindBoosters({"the_gambler", "rock_n_roll", "block", "bonus_shuffle", "the_rock", "magic_tile"});
}
