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

enum class BoosterSelectType : int32_t { Tournament = 0, Classic = 1, Friend = 2, NoSelection = 3 };
ENUMERATORS(BoosterSelectType, Tournament, Classic, Friend, NoSelection)

// Which cards the player has and has chosen, and which ones a pack offers.
class BoosterHelper {
public:
    using Definition = std::shared_ptr<const Booster>;
    using Definitions = std::vector<Definition>;

    static bool IsUserOwningBooster(std::string_view boosterName);
    static int32_t GetAmountOfBoostersUserOwns(); // different ones
    static std::optional<OstrelConnector::Item> GetBoosterItemFromInventory(const Booster& booster);

    static bool IsBoosterInHand(const Booster& booster);
    static Definitions GetSelectedBoosters(BoosterSelectType selectType); // empty for tournaments
    // The internal names of the selected cards, of which some may be empty. Change them in place.
    static std::vector<std::string>& GetSelectedHand(BoosterSelectType selectType);

    // ---- what a pack offers ----

    // The cards of the pack that is opened in the tutorial: those that the player can get, and the others.
    static Definitions GetTurorialBoosterSelection();
    static Definitions GetTurorialBoosterFill();
    static Definitions GetBoosterSelection(const std::optional<BoosterSelectionRules>& selectionRules);

    // One card of a draw.
    struct CardSelectionFilter {
        ::RarityLevel RarityLevel = ::RarityLevel::Common;
        bool NewCard = false; // the player mustn't own it yet
        Definition SelectedBooster;
    };
    static RarityLevel GetRarityLevel(const BoosterSelectionRules& selectionRules);
    static Definitions CreateListFromFilter(const CardSelectionFilter& filter, const Definitions& bannedBoosters,
                                            const Definitions& input);
    static bool ContainsBooster(const std::vector<CardSelectionFilter>& selection, const Booster& booster);
};
