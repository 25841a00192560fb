#pragma once

#include "boosters/effects/BaseEffect.h"
#include "platform/motion/Curve.h"

#include <array>

class ParticleSystem;

// Particles for any target.

// Particles that play for a while. An effect for one target stays on it; an effect for all targets flies from
// `m_startPosition` to `m_endPosition`.
class ParticleEffect : public BaseEffect {
protected:
    void OnStart() override;
    void OnUpdate() override { Follow(); }

private:
    void Follow();
    Sequence Play();

    Ref<ParticleSystem> m_particles;
    float m_duration = 1;
    float m_destroyDelay = 1; // seconds after `m_duration`, for the particles that are still alive
    Vector3 m_startPosition{0, 0, 0}, m_endPosition{0, 0, 0};
    Curve m_positionOverTime;
    Curve m_scaleOverTime{{{0, 1}}}; // always 1, unless a booster's definition sets it
    PUBLISH(ParticleEffect, BaseEffect, m_particles, m_duration, m_destroyDelay, m_startPosition, m_endPosition,
            m_positionOverTime, m_scaleOverTime)
    SET_BY_BOOSTERS(ParticleEffect, ("duration", m_duration), ("destroyDelay", m_destroyDelay),
                    ("startPosition", m_startPosition), ("endPosition", m_endPosition),
                    ("positionOverTime", m_positionOverTime), ("scaleOverTime", m_scaleOverTime))
};

// Sparks that stay with their tile.
class ParticleSparksEffect : public BaseEffect {
protected:
    void OnStart() override;
    void OnUpdate() override { Follow(); }

private:
    void Follow();

    Ref<ParticleSystem> m_sparkSystem;
    float m_duration = 1;
    PUBLISH(ParticleSparksEffect, BaseEffect, m_sparkSystem, m_duration)
    SET_BY_BOOSTERS(ParticleSparksEffect, ("duration", m_duration))
};

// Four lights that spiral in on the targets.
class ParticleSpiralEffect : public BaseEffect {
protected:
    void OnStart() override;

private:
    Sequence Fly(int index);
    Vector3 PositionOfTarget(int index) const;

    Ref<SceneObject> m_particleTemplate;
    Curve m_lerpCurve; // from the spiral to the target
    PUBLISH(ParticleSpiralEffect, BaseEffect, m_particleTemplate, m_lerpCurve)
};
