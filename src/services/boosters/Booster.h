#pragma once

#include "platform/json/Record.h"
#include "platform/motion/Curve.h"
#include "platform/objects/PublishedField.h"
#include "services/boosters/BoosterEnums.h"

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

// What a booster card does, as it is authored in assets/boosters/NAME.json: events, each with stages that run one
// after the other.

// A value for one property of an effect.
struct BoosterPropertyField {
    std::string propertyName;
    JsonValue value; // as templates write the property; a value of another type is refused
    // If true, the effect takes the value that an earlier step has stored as `blackboardName`.
    bool blackboardOverwrite = false;
    std::string blackboardName;
    FIELDS(BoosterPropertyField, propertyName, value, blackboardOverwrite, blackboardName)
};

// What a stage acts on: which targets it can pick from, who picks, and how many.
struct BoosterTarget {
    BoosterTargetMask targetMask = BoosterTargetMask::None;               // None: the stage picks nothing
    TargetMaskOptions targetOptions = TargetMaskOptions::Or;              // Or: `targetCount` is for all kinds together
    BoosterTargetFilter targetFilter = BoosterTargetFilter::All;          // vowels, consonants or all letters
    BoosterTargetType targetType = BoosterTargetType::Automatic;          // who picks
    AutomaticTargetType automaticTargetType = AutomaticTargetType::First; // which ones, if the player doesn't pick
    int32_t targetCount = 0;        // if the player picks, 0 stands for any number
    int32_t maxTargetSize = 0;      // the most letters that the tile picker offers
    bool returnTilesToHand = false; // tiles that were laid in this turn go back before anything is picked
    std::string buttonTitleKey = "booster.dimmer.button.confirm.title";
    TileMark tileModifier = TileMark::Lock; // shown on a tile that the player has picked
    FIELDS(BoosterTarget, targetMask, targetOptions, targetFilter, targetType, automaticTargetType, targetCount,
           maxTargetSize, returnTilesToHand, buttonTitleKey, tileModifier)
};

struct BoosterAction {
    BoosterActionType actionType{};
    // Points, tiles, seconds: whatever the action counts. A negative amount has a meaning of its own for some actions:
    // `DrawTile` fills the hand, `DrawRandomBooster` draws a card for each target, `SuggestWord` finds the best word.
    int32_t amount = 0;
    int32_t turn = 0; // for `ModifyTimeTurn`: how many turns from now
    FIELDS(BoosterAction, actionType, amount, turn)
};

// An effect that shows what the stage does.
struct BoosterEffect {
    std::string effectTemplate; // the name of a template
    bool enabled = true;
    EffectPlayerFilter playerFilter = EffectPlayerFilter::Both;
    float delay = 0;                                      // seconds
    std::vector<BoosterPropertyField> templateProperties; // replace those of the template
    float delayPerInstance = 0;                           // seconds from one instance to the next
    EffectInstanceCount instaceCount = EffectInstanceCount::One;
    FIELDS(BoosterEffect, effectTemplate, enabled, playerFilter, delay, templateProperties, delayPerInstance,
           instaceCount)

    // Null when the definition doesn't set it.
    const BoosterPropertyField* GetProperty(std::string_view name) const;
};

// Effects that are shown on one target after the other. `delayType` tells which of the values below set the times.
struct BoosterEffectGroup {
    bool enabled = true;
    float delay = 0;            // seconds before the first target
    float delayPerInstance = 0; // seconds from one target to the next
    EffectDelayType delayType = EffectDelayType::Linear;
    float dampening = 0; // for `Dampen`: every later gap is so many times the previous gap
    float totalTime = 0; // seconds; the values of `curve` are parts of this time
    Curve curve;
    // For `DistanceFromPoint`, in the world. A target waits for `dampening` seconds per unit of its distance from here.
    Vector3 position{0, 0, 0};
    std::vector<BoosterEffect> effects;
    FIELDS(BoosterEffectGroup, enabled, delay, delayPerInstance, delayType, dampening, totalTime, curve, position,
           effects)
};

// One step of an event: picks its targets, acts on them and shows effects.
struct BoosterStage {
    BoosterTarget target;
    std::vector<BoosterAction> actions;
    std::vector<BoosterEffect> effects;
    std::vector<BoosterEffectGroup> effectGroups;
    FIELDS(BoosterStage, target, actions, effects, effectGroups)
};

struct BoosterEvent {
    BoosterEventType eventType = BoosterEventType::OnActivete;
    std::vector<BoosterStage> eventStages;
    FIELDS(BoosterEvent, eventType, eventStages)
};

struct Booster {
    std::string boosterInternalName; // unique; also its name on the wire
    int32_t manaCost = 0;
    std::string image;           // the sprite on the card
    float animationDuration = 0; // seconds; how long an event goes on after its last step
    RarityLevel rariry = RarityLevel::Common;
    std::vector<BoosterEvent> boosterEvents;
    FIELDS(Booster, boosterInternalName, manaCost, image, animationDuration, rariry, boosterEvents)

    // Templates refer to a booster as "booster:NAME".
    static constexpr std::string_view AssetPrefix = "booster";
    static std::shared_ptr<const Booster> Load(std::string_view name);

    // The keys of the card's texts.
    std::string NameLocalisationKey() const { return "booster." + boosterInternalName + ".name"; }
    std::string DescriptionLocalisationKey() const { return "booster." + boosterInternalName + ".description"; }
    std::string ErrorLocalisationKey() const { return "booster." + boosterInternalName + ".error_message"; }
    std::string InfoLocalisationKey() const { return "booster." + boosterInternalName + ".info_message"; }
    std::string RarityKey() const;

    // A copy is the same booster.
    bool operator==(const Booster& other) const { return boosterInternalName == other.boosterInternalName; }
};
