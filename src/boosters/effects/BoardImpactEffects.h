#pragma once

#include "boosters/effects/BaseEffect.h"

class Sprite;
class Trail;

// What falls on the board.

// Shows the stone or the ice block that an action has put on a square.
class RockDropEffect : public BaseEffect {
public:
    EffectTargetType GetEffectTargetType() const override { return EffectTargetType::BoardBlocker; }

protected:
    void OnStart() override;

private:
    PUBLISH(RockDropEffect, BaseEffect)
};

// A drop of light falls on a square.
class TargetDropEffect : public BaseEffect {
public:
    EffectTargetType GetEffectTargetType() const override { return EffectTargetType::BonusSquare; }

protected:
    void OnStart() override;

private:
    Sequence Fall(Vector3 endPosition);

    Ref<Sprite> m_spriteRenderer;
    Ref<Trail> m_trail;
    float m_duration = 0.35f;
    PUBLISH(TargetDropEffect, BaseEffect, m_spriteRenderer, m_trail, m_duration)
    PROPERTIES(TargetDropEffect, ("duration", m_duration))
};
