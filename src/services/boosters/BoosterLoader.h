#pragma once

#include "platform/objects/Singleton.h"
#include "services/boosters/Booster.h"

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

// All boosters of the game. Definitions are shared and never change; a match works on copies.
class BoosterLoader : public Singleton<BoosterLoader> {
public:
    using Definition = std::shared_ptr<const Booster>;

    // Returns null and logs a warning if the name is unknown.
    Definition GetBoosterWithName(std::string_view name) const;
    // One entry for each name; null for an empty or unknown one.
    std::vector<Definition> GetBoostersWithNames(const std::vector<std::string>& names) const;
    // In the authored order.
    const std::vector<Definition>& GetAllBoosters() const { return m_boosters; }
    // The boosters that every player has from the beginning.
    std::vector<Definition> GetStartBoosters() const;
    bool IsStartBooster(std::string_view internalName) const;

    // ---- random picks ----

    // Three different boosters that cost ten mana at most together.
    std::vector<Definition> GetRandomBoosterHand() const;
    // The same seed gives the same boosters on both devices. A booster may come twice. Also seeds all later random
    // numbers.
    std::vector<Definition> GetRandomBoosters(int32_t seed, int amount) const;
    // Different boosters of the list; fewer than `amount` if it is shorter.
    static std::vector<Definition> GetRandomBooster(int amount, std::vector<Definition> fromList);
    // Different boosters that are unlocked at the player's level, without the start set.
    std::vector<Definition> GetRandomCommonBooster(int amount) const;
    std::vector<Definition> GetRandomRareBooster(int amount) const;
    std::vector<Definition> GetRandomEpicBooster(int amount) const;
    // These pick a booster that isn't in `excluded`, whose entries may be null. They return null if none is left.
    // `GetRandomUnlockedBooster` leaves out the start set.
    Definition GetRandomUnlockedBooster(const std::vector<Definition>& excluded) const;
    Definition GetRandomBoosterFromStartSet(const std::vector<Definition>& excluded) const;
    // Despite its name, picks from all boosters.
    Definition GetRandomBoosterFromInventory(const std::vector<Definition>& excluded) const;
    // These pick from the boosters that the player owns.
    Definition GetRandomBoosterFromInventory() const;
    std::vector<Definition> GetRandomBoostersUserOwns(int amount) const;

private:
    void OnWake() override;
    std::vector<Definition> GetOwnedBoosters() const;
    std::vector<Definition> GetUnlockedBoostersBeyondStartSet(RarityLevel rarity) const;

    std::vector<Definition> m_boosters;
    int m_lowestLevelChunk = 2; // boosters that unlock at this level are open from the beginning

    std::map<std::string, Definition, std::less<>> m_boosterDictionary;
    PUBLISH(BoosterLoader, Singleton<BoosterLoader>, m_boosters, m_lowestLevelChunk)
};
