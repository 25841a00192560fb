#pragma once

#include "match/board/BoosterTargetObject.h"

#include <cstddef>
#include <cstdint>
#include <functional>

class SceneObject;

// What an action has done to a target. Effects ask for the kinds they want by a mask of these.
enum class EffectTargetType : int32_t {
    None = 0,
    CreatedTile = 1,
    DiscardedTile = 2,
    BonusSquare = 4,
    BoardBlocker = 8,
    ActiveTile = 16,
    DiscardedBooster = 32,
    DrawBooster = 64,
    DiscardIfInHand = 128,
};
constexpr EffectTargetType operator|(EffectTargetType a, EffectTargetType b)
{
    return static_cast<EffectTargetType>(static_cast<int32_t>(a) | static_cast<int32_t>(b));
}
constexpr bool operator&(EffectTargetType a, EffectTargetType b)
{
    return (static_cast<int32_t>(a) & static_cast<int32_t>(b)) != 0;
}

// Something for the effects of a booster to show.
struct EffectTarget {
    EffectTargetType m_type = EffectTargetType::None;
    BoosterTargetObject m_target;

    // Whether both are the same tile, square or card, reported for the same reason. Targets of other kinds all count as
    // the same.
    bool operator==(const EffectTarget& other) const;
};

template <>
struct std::hash<EffectTarget> {
    size_t operator()(const EffectTarget& target) const;
};

// What the target is on the screen, for a word the square in its middle; null for records and moves, and for what is
// gone.
SceneObject* FindSceneObject(const BoosterTargetObject& target);
