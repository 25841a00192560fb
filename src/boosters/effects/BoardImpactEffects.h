#pragma once

#include "boosters/effects/BaseEffect.h"
#include "platform/motion/Curve.h"

class ParticleSystem;
class Shard;
class Sprite;
class Trail;

// Effects of what falls on the board.

// Shows the stone or the ice block that an action has put on a square.
class RockDropEffect : public BaseEffect {
public:
    EffectTargetType GetEffectTargetType() const override { return EffectTargetType::BoardBlocker; }

protected:
    void OnStart() override;

private:
    PUBLISH(RockDropEffect, BaseEffect)
};

// A drop of light falls on a square that gets a new bonus.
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
    SET_BY_BOOSTERS(TargetDropEffect, ("duration", m_duration))
};

// Smoke, sparks and a flash where something has hit.
class MeteorExplosionEffect : public BaseEffect {
protected:
    void OnStart() override;

private:
    Sequence Flash();

    Ref<ParticleSystem> m_smokeSystem, m_sparksSystem;
    Ref<Sprite> m_flare;
    Color m_flareColor;
    Curve m_flareCurve; // the flare's alpha, over the time of the flash
    PUBLISH(MeteorExplosionEffect, BaseEffect, m_smokeSystem, m_sparksSystem, m_flare, m_flareColor, m_flareCurve)
};

// Throws the loose pieces of its template away from a point, and removes them.
class RockShatterEffect : public Component {
protected:
    void OnStart() override { StartSequence(Shatter()); }

private:
    Sequence Shatter();

    float m_strength = 600;
    float m_variation = 0.3f;         // 0.3: each piece gets 70 to 130 % of the strength
    float m_lifeTime = 2;             // seconds until the pieces are removed
    Vector3 m_shatterOrigin{0, 0, 0}; // in local space
    std::vector<Ref<Shard>> m_shards;
    PUBLISH(RockShatterEffect, Component, m_strength, m_variation, m_lifeTime, m_shatterOrigin, m_shards)
};
