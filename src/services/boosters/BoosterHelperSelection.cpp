#include "platform/objects/Random.h"
#include "services/boosters/BoosterHelper.h"
#include "services/boosters/BoosterLoader.h"

#include <algorithm>

// The draw of the cards that a pack offers.

namespace {

using Slot = BoosterHelper::CardSelectionFilter; // one card of the draw, and the conditions for it
using Slots = std::vector<Slot>;
using Definitions = BoosterHelper::Definitions;

void Shuffle(Slots& slots)
{
    const auto count = static_cast<int32_t>(slots.size());
    for (Slot& slot : slots)
        std::swap(slot, slots[Random::Range(0, count)]);
}

// Raises the rarity of some slots if the selection would hold fewer rare or epic cards than the rules guarantee.
void ApplyGuarantees(const BoosterSelectionRules& rules, Slots& slots)
{
    const auto count = [&](RarityLevel rarity) {
        return static_cast<int32_t>(std::ranges::count(slots, rarity, &Slot::RarityLevel));
    };
    int32_t needEpic = rules.GuaranteedEpicBoosters - count(RarityLevel::Epic);
    // An epic card also counts as a rare one.
    int32_t needRare = rules.GuaranteedRareBoosters - count(RarityLevel::Rare) - count(RarityLevel::Epic);
    Shuffle(slots);
    for (Slot& slot : slots) {
        const bool isCommon = slot.RarityLevel == RarityLevel::Common;
        if (needEpic > 0 && slot.RarityLevel != RarityLevel::Epic) {
            slot.RarityLevel = RarityLevel::Epic;
            --needEpic;
            if (isCommon) --needRare; // a rare card was counted already
        } else if (needRare > 0 && isCommon) {
            slot.RarityLevel = RarityLevel::Rare;
            --needRare;
        }
    }
}

// Returns the cards that fit the slot. If none do, relaxes the slot's conditions, which nothing reads afterwards.
Definitions FindCandidates(const BoosterSelectionRules& rules, Slot& slot, const Definitions& banned,
                           const Definitions& all)
{
    Definitions candidates = BoosterHelper::CreateListFromFilter(slot, banned, all);
    // No new card of this rarity is left. Rules that don't scrap the condition ask for a new card of another rarity.
    if (candidates.empty() && !rules.ScrapNewRuleIfSelectionNotPossible && slot.NewCard)
        for (const RarityLevel rarity : {RarityLevel::Common, RarityLevel::Rare, RarityLevel::Epic}) {
            slot.RarityLevel = rarity;
            candidates = BoosterHelper::CreateListFromFilter(slot, banned, all);
            if (!candidates.empty()) return candidates;
        }
    if (!candidates.empty()) return candidates;
    // Rules that scrap the condition ask for a card of the same rarity that the player owns already.
    slot.NewCard = false;
    if (rules.ScrapNewRuleIfSelectionNotPossible) candidates = BoosterHelper::CreateListFromFilter(slot, banned, all);
    return candidates.empty() ? all : candidates; // if still no card fits, any card will do
}

} // namespace

Definitions BoosterHelper::GetBoosterSelection(const std::optional<BoosterSelectionRules>& selectionRules)
{
    const BoosterSelectionRules rules = selectionRules.value_or(BoosterSelectionRules());
    const Definitions& all = BoosterLoader::Instance()->GetAllBoosters();
    if (all.empty()) return {};

    Slots slots(std::max(0, rules.selectionAmount));
    for (int32_t i = 0; i < std::ssize(slots); ++i)
        slots[i] = {.RarityLevel = GetRarityLevel(rules), .NewCard = i < rules.TargetNewBoosters};
    ApplyGuarantees(rules, slots);

    Definitions banned; // cards that mustn't be drawn again
    int32_t duplicates = 0;
    for (Slot& slot : slots) {
        const Definitions candidates = FindCandidates(rules, slot, banned, all);
        const Definition pick = Random::Pick(candidates);
        if (ContainsBooster(slots, *pick)) ++duplicates;
        slot.SelectedBooster = pick;
        // Cards that were drawn before this limit was reached aren't banned: they may still repeat.
        if (duplicates >= rules.MaxDuplicatesInSelection) banned.push_back(pick);
    }
    Shuffle(slots);

    Definitions picks;
    for (const Slot& slot : slots)
        picks.push_back(slot.SelectedBooster);
    return picks;
}

RarityLevel BoosterHelper::GetRarityLevel(const BoosterSelectionRules& selectionRules)
{
    const float roll = Random::Fraction();
    if (roll < selectionRules.commonPercentage) return RarityLevel::Common;
    if (roll < selectionRules.commonPercentage + selectionRules.rarePercentage) return RarityLevel::Rare;
    return RarityLevel::Epic;
}

Definitions BoosterHelper::CreateListFromFilter(const CardSelectionFilter& filter, const Definitions& bannedBoosters,
                                                const Definitions& input)
{
    Definitions candidates = input;
    std::erase_if(candidates, [&](const Definition& booster) {
        const std::string& name = booster->boosterInternalName;
        return booster->rariry != filter.RarityLevel || BoosterLoader::Instance()->IsStartBooster(name) ||
               (filter.NewCard && IsUserOwningBooster(name)) ||
               std::ranges::find(bannedBoosters, booster) != bannedBoosters.end();
    });
    return candidates;
}

bool BoosterHelper::ContainsBooster(const std::vector<CardSelectionFilter>& selection, const Booster& booster)
{
    for (const CardSelectionFilter& slot : selection) {
        if (!slot.SelectedBooster) return false; // the slots are filled in order
        if (*slot.SelectedBooster == booster) return true;
    }
    return false;
}
