#pragma once

#include "platform/json/Record.h"

#include <cstdint>
#include <string>

// How the cards of a pack are drawn.
struct BoosterSelectionRules {
    std::string boosterPackName; // the pack that these rules are for
    float commonPercentage = 0.9f;
    float rarePercentage = 0.09f;
    float epicPercentage = 0.01f;       // whatever the other two leave
    int32_t TargetNewBoosters = 3;      // that the player doesn't own yet
    int32_t GuaranteedRareBoosters = 1; // epic cards count as well
    int32_t GuaranteedEpicBoosters = 0;
    int32_t MaxDuplicatesInSelection = 0;
    // What to do if the player already owns all cards of the drawn rarity. True: any card of that rarity is drawn.
    // False: a new card of another rarity.
    bool ScrapNewRuleIfSelectionNotPossible = true;
    int32_t selectionAmount = 9; // how many cards are drawn
    FIELDS(BoosterSelectionRules, boosterPackName, commonPercentage, rarePercentage, epicPercentage, TargetNewBoosters,
           GuaranteedRareBoosters, GuaranteedEpicBoosters, MaxDuplicatesInSelection, ScrapNewRuleIfSelectionNotPossible,
           selectionAmount)
};
