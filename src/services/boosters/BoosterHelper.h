#pragma once

#include "connector/Users.h"
#include "services/boosters/Booster.h"
#include "services/boosters/BoosterSelectionRules.h"

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// What cards are selected for.
enum class BoosterSelectType : int32_t { Tournament = 0, Classic = 1, Friend = 2, NoSelection = 3 };
ENUMERATORS(BoosterSelectType, Tournament, Classic, Friend, NoSelection)

// Which cards the player has and has chosen, and which ones a pack offers.
class BoosterHelper {
public:
    using Definition = std::shared_ptr<const Booster>;
    using Definitions = std::vector<Definition>;

    static bool IsUserOwningBooster(std::string_view boosterName);
    static int32_t GetAmountOfBoostersUserOwns(); // several copies of a card count once
    static std::optional<OstrelConnector::Item> GetBoosterItemFromInventory(const Booster& booster);

    // Whether the player has selected the card for classic matches.
    static bool IsBoosterInHand(const Booster& booster);
    // Returns the hand as it was last saved. Challenges and matches without a server are played with this hand. For
    // tournaments the result is empty, since their hand isn't saved.
    static Definitions GetSelectedBoosters(BoosterSelectType selectType);
    // Returns the hand as the player is choosing it, saved or not. The search for an opponent sends this hand. It has
    // internal names, and "" for each empty slot. Callers may change the names in place.
    static std::vector<std::string>& GetSelectedHand(BoosterSelectType selectType);

    // ---- the cards that a pack offers ----

    // The tutorial's pack shows the cards of both lists, but always gives a card of the first.
    static Definitions GetTurorialBoosterSelection();
    static Definitions GetTurorialBoosterFill();
    // Draws the cards of a pack.
    static Definitions GetBoosterSelection(const std::optional<BoosterSelectionRules>& selectionRules);

    // The conditions for one card of the draw, and the card that was drawn by them.
    struct CardSelectionFilter {
        ::RarityLevel RarityLevel = ::RarityLevel::Common;
        bool NewCard = false; // the player mustn't own it yet
        Definition SelectedBooster;
    };
    // Draws a rarity by the percentages of the rules.
    static RarityLevel GetRarityLevel(const BoosterSelectionRules& selectionRules);
    // The boosters of `input` that meet the conditions.
    static Definitions CreateListFromFilter(const CardSelectionFilter& filter, const Definitions& bannedBoosters,
                                            const Definitions& input);
    // Whether the card was drawn already.
    static bool ContainsBooster(const std::vector<CardSelectionFilter>& selection, const Booster& booster);
};
