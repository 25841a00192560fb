#pragma once

#include "boosters/effects/BaseEffect.h"

class ActiveLetterTile;
class ParticleSystem;
class Turn;

// Marks a tile that is discarded unless it is played in time: it steams and swells, and glows until the turn ends.
class VolatileEffect : public BaseEffect {
public:
    EffectTargetType GetEffectTargetType() const override { return EffectTargetType::DiscardIfInHand; }

protected:
    void OnStart() override;
    void OnDestroy() override { Tint(0); }

private:
    void EndEffect(const Turn&) { m_endEffect = true; }
    void PlayAnimation(ActiveLetterTile& tile);
    Sequence Shake(Ref<ActiveLetterTile> tile);
    Sequence GlowUntilTurnEnds(Ref<ActiveLetterTile> tile);
    // Gives the tile the lingering colour: none of it at 0, all of it at 1.
    void Tint(float strength) const;

    Ref<ParticleSystem> m_particleEffect;              // a template: bursts once on the tile
    std::vector<Ref<ParticleSystem>> m_steamParticles; // one for each tremor, then for the end and for the start
    Color m_lingeringColor;                            // of the tile, until the turn ends
    bool m_endEffect = false;                          // the turn has ended
    Ref<ActiveLetterTile> m_tintedTile;
    PUBLISH(VolatileEffect, BaseEffect, m_particleEffect, m_steamParticles, m_lingeringColor)
};
