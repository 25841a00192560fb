#pragma once

#include "boosters/effects/BaseEffect.h"

class ParticleSystem;

// Distorts the whole picture while a ring of heat grows.
class HeatwaveEffect : public BaseEffect {
protected:
    void OnStart() override { StartSequence(Spread()); }
    void OnDestroy() override;

private:
    Sequence Spread();

    Ref<ParticleSystem> m_particles;
    float m_particleEmitterScaleFactor = 1;
    float m_speed = 5;
    float m_duration = 5; // in seconds at a speed of 1; a higher speed shortens the effect
    bool m_isSpreading = false;
    PUBLISH(HeatwaveEffect, BaseEffect, m_particles, m_particleEmitterScaleFactor, m_speed, m_duration)
};
