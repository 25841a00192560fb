#pragma once

#include "match/board/BoosterTargetObject.h"

#include <cstddef>
#include <cstdint>
#include <functional>

class SceneObject;

// What an action has done to a target. An effect names the types that it shows, as a mask of these values.
enum class EffectTargetType : int32_t {
    None = 0,
    CreatedTile = 1, // a tile was created, or added to a hand
    DiscardedTile = 2,
    BonusSquare = 4,  // a square has got a new bonus
    BoardBlocker = 8, // a square has got a stone or an ice block
    ActiveTile = 16,  // a tile was revealed, or may become part of a suggested word
    DiscardedBooster = 32,
    DrawBooster = 64,      // a card was drawn
    DiscardIfInHand = 128, // a tile will be discarded, unless it is played in time
};
constexpr EffectTargetType operator|(EffectTargetType a, EffectTargetType b)
{
    return static_cast<EffectTargetType>(static_cast<int32_t>(a) | static_cast<int32_t>(b));
}
constexpr bool operator&(EffectTargetType a, EffectTargetType b)
{
    return (static_cast<int32_t>(a) & static_cast<int32_t>(b)) != 0;
}

// A target that an action has changed or revealed, for the booster's effects.
struct EffectTarget {
    EffectTargetType m_type = EffectTargetType::None;
    BoosterTargetObject m_target;

    // Whether both have the same type and are the same tile, square or card. If the types are the same, but the targets
    // can't be compared, this is true, too: for words and blockers, for destroyed objects, and for two different kinds
    // of targets, such as a tile and a square. `AddEffectTargets` therefore compares the hashes, too.
    bool operator==(const EffectTarget& other) const;
};

template <>
struct std::hash<EffectTarget> {
    size_t operator()(const EffectTarget& target) const;
};

// Returns the target's scene object; for a word, the square in its middle. Null for tile records and found moves, which
// have none, and for destroyed targets.
SceneObject* FindSceneObject(const BoosterTargetObject& target);
