#pragma once

#include "boosters/effects/BaseEffect.h"

#include <cstddef>

class ActiveLetterTile;
class LightningArcEffect2;
class ParticleSystem;

// Effects of the booster that finds a word, and the signals that they send to each other when a tile lands.
namespace TussleSignal {

constexpr const char* ParticleTrailStop = "ParticleTrailStop";
constexpr const char* LightningStop = "LightningStop";

} // namespace TussleSignal

// The tiles of a hand whirl in a ring. Then each flies to where it belongs by now: those of the word to their squares,
// the others back into the hand.
class TileTussleEffect : public BaseEffect {
public:
    EffectTargetType GetEffectTargetType() const override { return EffectTargetType::ActiveTile; }

protected:
    void OnStart() override;

private:
    Sequence Fly(Ref<ActiveLetterTile> tile, size_t index);
    void Land(ActiveLetterTile& tile) const;

    float m_minimumDuration = 2; // seconds in the ring
    PUBLISH(TileTussleEffect, BaseEffect, m_minimumDuration)
    SET_BY_BOOSTERS(TileTussleEffect, ("MinimumDuration", m_minimumDuration))
};

// Lightning leaps from tile to tile while they whirl.
class TileLightningTussleEffect : public BaseEffect {
public:
    EffectTargetType GetEffectTargetType() const override { return EffectTargetType::ActiveTile; }

protected:
    void OnStart() override;

private:
    void OnExecutionEvent(const std::string& name);
    Sequence Flash();
    // Lets the lightning leap between two random tiles.
    void GetRandomTargets();

    Ref<LightningArcEffect2> m_lightningArc;
    bool m_waitForEvent = true; // whether `LightningStop` ends the lightning, and not `m_duration`
    float m_duration = 2;

    bool m_effectRunning = true;
    PUBLISH(TileLightningTussleEffect, BaseEffect, m_lightningArc, m_waitForEvent, m_duration)
    SET_BY_BOOSTERS(TileLightningTussleEffect, ("waitForEvent", m_waitForEvent), ("duration", m_duration))
};

// A tile in flight leaves sparks and smoke.
class TileParticleTrail : public BaseEffect {
public:
    EffectTargetType GetEffectTargetType() const override { return EffectTargetType::ActiveTile; }

protected:
    void OnStart() override;
    void OnUpdate() override;

private:
    void OnExecutionEvent(const std::string& name);
    void Fade();

    Ref<ParticleSystem> m_sparkSystem;
    Ref<ParticleSystem> m_smokeSystem;
    Color m_smokeColor1, m_smokeColor2; // each particle gets a colour between the two
    Color m_sparksColor1, m_sparksColor2;

    Ref<SceneObject> m_tileTarget;
    bool m_isFading = false;
    PUBLISH(TileParticleTrail, BaseEffect, m_sparkSystem, m_smokeSystem, m_smokeColor1, m_smokeColor2, m_sparksColor1,
            m_sparksColor2)
    SET_BY_BOOSTERS(TileParticleTrail, ("smokeColor1", m_smokeColor1), ("smokeColor2", m_smokeColor2),
                    ("sparksColor1", m_sparksColor1), ("sparksColor2", m_sparksColor2))
};
