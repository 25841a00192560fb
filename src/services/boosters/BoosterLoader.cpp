/*
 * Looks up boosters by internal name and draws random ones from pools narrowed by rarity, level,
 * start set or ownership. `OnWake` indexes `m_boosters` in `m_boosterDictionary`; name lookups and
 * the start set test read that index, so they find nothing until it has run. The narrowed draws
 * filter a copy of the list and pass it to `PickWithout` for a single booster or to
 * `GetRandomBooster` for several without repeats. An empty pool gives null from the first and an
 * empty list from the second.
 */
#include "services/boosters/BoosterLoader.h"

#include "platform/log/Debug.h"
#include "platform/objects/Random.h"
#include "services/boosters/BoosterHelper.h"
#include "services/commerce/CommerceMethods.h"
#include "services/player/UserMethods.h"
#include "services/settings/GameConfigMethods.h"

#include <algorithm>

REGISTER_COMPONENT(BoosterLoader)

namespace {

// A hand may cost exactly this much, since only a higher sum rules a card out.
constexpr int32_t MostManaOfHand = 10; // the sum of what the cards cost
constexpr size_t HandSize = 3;

bool Holds(const std::vector<BoosterLoader::Definition>& list, const Booster& booster)
{
    // Skips null entries, so `list` may come straight from `GetBoostersWithNames`, which leaves
    // nulls in its result. Boosters are equal when their internal names are.
    return std::ranges::any_of(list, [&](const auto& other) { return other && *other == booster; });
}

// Returns a random booster of `pool` that isn't in `excluded`; null if there is none.
BoosterLoader::Definition PickWithout(const std::vector<BoosterLoader::Definition>& excluded,
                                      std::vector<BoosterLoader::Definition> pool)
{
    // `pool` is a copy, so erasing from it leaves the caller's list alone. Unlike `excluded`, it
    // must hold no nulls, because each entry is dereferenced here.
    std::erase_if(pool, [&](const auto& booster) { return Holds(excluded, *booster); });
    return pool.empty() ? nullptr : Random::Pick(pool);
}

} // namespace

void BoosterLoader::OnWake()
{
    Singleton::OnWake();
    // `emplace` keeps the first booster of a name. A later one with the same name is logged and
    // can't be looked up, but it stays in `m_boosters`.
    for (const Definition& booster : m_boosters)
        if (!m_boosterDictionary.emplace(booster->boosterInternalName, booster).second)
            Debug::LogError("two boosters are named " + booster->boosterInternalName);
}

BoosterLoader::Definition BoosterLoader::GetBoosterWithName(std::string_view name) const
{
    const auto found = m_boosterDictionary.find(name);
    if (found != m_boosterDictionary.end()) return found->second;
    Debug::LogWarning("Error Did not find booster");
    return nullptr;
}

std::vector<BoosterLoader::Definition> BoosterLoader::GetBoostersWithNames(const std::vector<std::string>& names) const
{
    std::vector<Definition> boosters;
    // The result has one entry for each name, in the same order, so positions still match. An
    // empty slot becomes null without the warning that an unknown name causes.
    for (const std::string& name : names)
        boosters.push_back(name.empty() ? nullptr : GetBoosterWithName(name));
    return boosters;
}

std::vector<BoosterLoader::Definition> BoosterLoader::GetStartBoosters() const
{
    std::vector<Definition> boosters = GetBoostersWithNames(CommerceMethods::CommerceConfig().StartBoosters);
    // Configured names that match no booster are dropped here, as `PickWithout` can't take nulls
    // in its pool.
    std::erase(boosters, nullptr);
    return boosters;
}

bool BoosterLoader::IsStartBooster(std::string_view internalName) const
{
    const std::vector<std::string>& names = CommerceMethods::CommerceConfig().StartBoosters;
    // A configured name counts only if such a booster is loaded, which agrees with what
    // `GetStartBoosters` returns.
    return std::ranges::find(names, internalName) != names.end() && m_boosterDictionary.contains(internalName);
}

// Not cached, since the player's level and the settings change while the game runs.
std::vector<BoosterLoader::Definition> BoosterLoader::GetUnlockedBoostersBeyondStartSet(RarityLevel rarity) const
{
    const auto player = UserMethods::Player();
    // Without a player the level is 0, so boosters that unlock at a higher level stay locked,
    // except those of the lowest level.
    const int32_t level = player ? player->GetLevel() : 0;
    std::vector<Definition> boosters = m_boosters;
    std::erase_if(boosters, [&](const Definition& booster) {
        // For example, at level 3 with a lowest level of 1, a booster that unlocks at 5 is removed
        // and one that unlocks at 3 stays.
        const int32_t unlockLevel = GameConfigMethods::GetLevelForLockedContent(booster->boosterInternalName);
        // Boosters of the lowest level are open from the beginning.
        const bool isLocked = level < unlockLevel && unlockLevel != m_lowestLevelChunk;
        return booster->rariry != rarity || IsStartBooster(booster->boosterInternalName) || isLocked;
    });
    return boosters;
}

std::vector<BoosterLoader::Definition> BoosterLoader::GetOwnedBoosters() const
{
    std::vector<Definition> boosters = m_boosters;
    std::erase_if(boosters, [](const Definition& booster) {
        return !BoosterHelper::IsUserOwningBooster(booster->boosterInternalName);
    });
    return boosters;
}

std::vector<BoosterLoader::Definition> BoosterLoader::GetRandomBoosterHand() const
{
    std::vector<Definition> hand;
    // Tries again if the first two boosters leave too little mana for a third.
    for (int tries = 0; tries < 100 && hand.size() < HandSize; ++tries) {
        // Each try starts from an empty hand, so an unlucky first pair isn't kept. After 100
        // failed tries the last hand is returned with fewer than three cards.
        hand.clear();
        int32_t mana = 0;
        while (hand.size() < HandSize) {
            std::vector<Definition> fitting = m_boosters;
            // Filters afresh for every card, since both the mana left and the cards already held
            // change with each pick.
            std::erase_if(fitting, [&](const auto& booster) {
                return mana + booster->manaCost > MostManaOfHand || Holds(hand, *booster);
            });
            // After cards that cost 5 and 4, only a card of cost 1 or less fits. If there is none,
            // this try ends with two cards and the outer loop starts another.
            if (fitting.empty()) break;
            hand.push_back(Random::Pick(fitting));
            mana += hand.back()->manaCost;
        }
    }
    return hand;
}

std::vector<BoosterLoader::Definition> BoosterLoader::GetRandomBoosters(int32_t seed, int amount) const
{
    Random::Seed(seed); // so that both devices draw the same boosters
    std::vector<Definition> picked;
    // Nothing is taken out of the list, so a booster can come more than once. Equal results on
    // both devices also need `m_boosters` to have the same content and order on each.
    for (int i = 0; i < amount && !m_boosters.empty(); ++i)
        picked.push_back(Random::Pick(m_boosters));
    return picked;
}

// Takes each booster out of the list (a copy) as it is picked, so that none comes twice.
std::vector<BoosterLoader::Definition> BoosterLoader::GetRandomBooster(int amount, std::vector<Definition> fromList)
{
    std::vector<Definition> picked;
    // Ends early when the list runs out: asking for 5 out of 3 gives all 3, in random order.
    while (static_cast<int>(picked.size()) < amount && !fromList.empty()) {
        const auto pick = fromList.begin() + Random::Range(0, static_cast<int32_t>(fromList.size()));
        // The booster must be copied before the erase, which invalidates `pick`.
        picked.push_back(*pick);
        fromList.erase(pick);
    }
    return picked;
}

std::vector<BoosterLoader::Definition> BoosterLoader::GetRandomCommonBooster(int amount) const
{
    return GetRandomBooster(amount, GetUnlockedBoostersBeyondStartSet(RarityLevel::Common));
}

std::vector<BoosterLoader::Definition> BoosterLoader::GetRandomRareBooster(int amount) const
{
    return GetRandomBooster(amount, GetUnlockedBoostersBeyondStartSet(RarityLevel::Rare));
}

std::vector<BoosterLoader::Definition> BoosterLoader::GetRandomEpicBooster(int amount) const
{
    return GetRandomBooster(amount, GetUnlockedBoostersBeyondStartSet(RarityLevel::Epic));
}

BoosterLoader::Definition BoosterLoader::GetRandomUnlockedBooster(const std::vector<Definition>& excluded) const
{
    std::vector<Definition> pool;
    // Merges the three rarities into one pool before drawing, so no rarity is chosen first.
    // `Basic` and `InitNotForUse` boosters never get in.
    for (const RarityLevel rarity : {RarityLevel::Common, RarityLevel::Rare, RarityLevel::Epic})
        std::ranges::copy(GetUnlockedBoostersBeyondStartSet(rarity), std::back_inserter(pool));
    return PickWithout(excluded, std::move(pool));
}

BoosterLoader::Definition BoosterLoader::GetRandomBoosterFromStartSet(const std::vector<Definition>& excluded) const
{
    return PickWithout(excluded, GetStartBoosters());
}

BoosterLoader::Definition BoosterLoader::GetRandomBoosterFromInventory(const std::vector<Definition>& excluded) const
{
    return PickWithout(excluded, m_boosters); // from all boosters, not only the player's
}

BoosterLoader::Definition BoosterLoader::GetRandomBoosterFromInventory() const
{
    // Null if the player owns none of the loaded boosters.
    return PickWithout({}, GetOwnedBoosters());
}

std::vector<BoosterLoader::Definition> BoosterLoader::GetRandomBoostersUserOwns(int amount) const
{
    return GetRandomBooster(amount, GetOwnedBoosters());
}
