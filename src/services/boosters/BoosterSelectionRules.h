#pragma once

#include "platform/json/Record.h"

#include <cstdint>
#include <string>

// How the cards of a pack are drawn.
struct BoosterSelectionRules {
    std::string boosterPackName;
    float commonPercentage = 0.9f;
    float rarePercentage = 0.09f;
    float epicPercentage = 0.01f;  // whatever the other two leave
    int32_t TargetNewBoosters = 3; // that the player doesn't own yet
    int32_t GuaranteedRareBoosters = 1;
    int32_t GuaranteedEpicBoosters = 0;
    int32_t MaxDuplicatesInSelection = 0;
    // If false, a new card of another rarity is preferred to a known one of the drawn rarity.
    bool ScrapNewRuleIfSelectionNotPossible = true;
    int32_t selectionAmount = 9;
    FIELDS(BoosterSelectionRules, boosterPackName, commonPercentage, rarePercentage, epicPercentage, TargetNewBoosters,
           GuaranteedRareBoosters, GuaranteedEpicBoosters, MaxDuplicatesInSelection, ScrapNewRuleIfSelectionNotPossible,
           selectionAmount)
};
