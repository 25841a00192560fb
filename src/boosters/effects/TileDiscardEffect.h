#pragma once

#include "boosters/effects/BaseEffect.h"
#include "match/tiles/DiscardAnimation.h"

class Material;
class ParticleSystem;

// Removes from the screen a tile that has left the match: it drifts away and dissolves. If `IsLocalPlayer`, it also
// flips over as it rises.
class TileDiscardEffect : public BaseEffect, public DiscardAnimation {
public:
    EffectTargetType GetEffectTargetType() const override { return EffectTargetType::DiscardedTile; }
    void Execute() override;
    void Discard(ActiveLetterTile& tile, bool faceUp) override;

protected:
    void OnStart() override;
    void OnUpdate() override;

private:
    Sequence DissolveAnimation(Ref<ActiveLetterTile> tile, float duration);

    Ref<ParticleSystem> m_dustSystem;
    std::shared_ptr<const Material> m_dissolveMaterial;

    Ref<ActiveLetterTile> m_tileTarget;
    PUBLISH(TileDiscardEffect, BaseEffect, m_dustSystem, m_dissolveMaterial)
};
