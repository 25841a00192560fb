#pragma once

#include "boosters/effects/BaseEffect.h"

class ActiveLetterTile;
class ParticleSystem;

// Particles that burst out of a tile's back, and follow its position and rotation.
class TileParticleBurstEffect : public BaseEffect {
protected:
    void OnStart() override;
    void OnUpdate() override;

private:
    void Follow();

    Ref<ParticleSystem> m_particleSystem;
    Ref<Transform> m_targetTransform;
    PUBLISH(TileParticleBurstEffect, BaseEffect, m_particleSystem)
};

// Sparks all over a tile, seen only by the player who has played the booster.
class TileParticleSparks : public BaseEffect {
protected:
    void OnStart() override;
    void OnUpdate() override;

private:
    Ref<ParticleSystem> m_sparkSystem;
    Ref<SceneObject> m_tileTarget;
    PUBLISH(TileParticleSparks, BaseEffect, m_sparkSystem)
};
