#pragma once

#include "boosters/EffectTarget.h"
#include "platform/objects/Event.h"

#include <any>
#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

struct BoosterExecutionWrapper;
class GamePlayer;

// Keys of the blackboard, on which steps leave values for later steps and for effects. Behind each key stands the type
// of its value.
namespace BoosterBlackboard {

// The new bonuses of squares.
constexpr const char* BonusSquareTemplateList = "BonusSquareTemplateList"; // vector<BoardTemplateSquare>
// Only if these bonuses have moved: the squares from which they have moved.
constexpr const char* BonusSquareTargetList = "BonusSquareTargetList"; // vector<Ref<SceneObject>>
// Only if these bonuses have moved: the squares to which they have moved.
constexpr const char* BonusSquareTargetPositionList = "BonusSquareTargetPositionList"; // vector<Ref<BoardSquare>>
// The positions of the first and the last tile, from left to right, of a hand that is revealed.
constexpr const char* RevealedFrom = "RevealedFrom"; // Vector3, in the world
constexpr const char* RevealedTo = "RevealedTo";     // Vector3, in the world
// The word that a booster suggests, and the hand from which it is made.
constexpr const char* SuggestWordPlayerHand = "SuggestWordPlayerHand";               // vector<Ref<ActiveLetterTile>>
constexpr const char* SuggestWordSolutionTiles = "SuggestWordSolutionTiles";         // vector<Ref<ActiveLetterTile>>
constexpr const char* SuggestWordSolutionPositions = "SuggestWordSolutionPositions"; // vector<Vector3>, in the world
// Not a key, but the name of a signal (see `TriggerEvent`): the word is known, or there is none.
constexpr const char* SuggestWordSolution = "SuggestWordSolution";

} // namespace BoosterBlackboard

// What the steps of one run of a booster share. The run's effects share this object, too, and may last longer than the
// run.
class BoosterExecutionState {
public:
    BoosterExecutionState(int32_t seed, bool executedByLocalPlayer, std::shared_ptr<BoosterExecutionWrapper> wrapper);

    // Who has played the booster.
    GamePlayer& GetPlayer() const;
    GamePlayer& GetOtherPlayer() const;
    // Seconds until this device may show what the card does: a card of the other player flies in first.
    float GetCardFlightDuration() const { return m_executedByLocalPlayer ? 0 : 2.25f; }
    // If the local player has played the booster, recalculates the score of the word that they have laid out.
    void RefreshPendingScore() const;

    // The targets that a step has picked, and that the next steps act on.
    std::vector<BoosterTargetObject> targetList;
    // The targets of one kind that still exist, as in `GetTargets<ActiveLetterTile>()`.
    template <class T>
    std::vector<T*> GetTargets() const
    {
        std::vector<T*> found;
        for (const BoosterTargetObject& target : targetList)
            if (const auto* ref = std::get_if<Ref<T>>(&target); ref && *ref) found.push_back(ref->Get());
        return found;
    }

    // Values that a step leaves for later steps and for effects.
    std::map<std::string, std::any, std::less<>> blackboard;
    // Null if there is no such value, or if it was written with another type.
    template <class T>
    const T* FindOnBlackboard(std::string_view key) const
    {
        const auto found = blackboard.find(key);
        return found == blackboard.end() ? nullptr : std::any_cast<T>(&found->second);
    }

    // Signals between effects and steps.
    Event<const std::string&> onExecutionEvent;
    void TriggerEvent(const std::string& eventName) const { onExecutionEvent(eventName); }

    // Effect targets are what the steps have changed or revealed. Each is kept only once.
    void AddEffectTargets(const std::vector<EffectTarget>& targets);
    // Returns the effect targets of these types, each once, in the order in which they were added.
    std::vector<BoosterTargetObject> GetEffectTargetsForType(EffectTargetType types) const;

    const int32_t m_seed; // for random numbers, which come out the same on both devices
    const bool m_executedByLocalPlayer;
    const std::shared_ptr<BoosterExecutionWrapper> m_executionWrapper; // this run of the card, and how far it has come

private:
    std::vector<EffectTarget> m_effectTargets;
};
