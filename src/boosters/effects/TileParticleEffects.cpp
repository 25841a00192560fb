/*
 * Both effects tie a particle system to the first target tile: `OnStart` remembers what to follow
 * and plays the system, `OnUpdate` copies the position, and `EndAfter` is started whether or not
 * anything was played.
 */
#include "boosters/effects/TileParticleEffects.h"

#include "match/tiles/ActiveLetterTile.h"
#include "platform/drawing/ParticleSystem.h"
#include "platform/objects/SceneObject.h"
#include "platform/objects/Transform.h"

REGISTER_COMPONENT(TileParticleBurstEffect)
REGISTER_COMPONENT(TileParticleSparks)

void TileParticleBurstEffect::OnStart()
{
    if (const auto* tile = GetFirstTarget<ActiveLetterTile>()) {
        m_targetTransform = tile->GetTilebackMesh().GetTransform();
        // Moved before playing, so that the first particles already start at the tile.
        Follow();
        m_particleSystem->Play();
    }
    StartSequence(EndAfter(*m_particleSystem));
}

void TileParticleBurstEffect::OnUpdate() { Follow(); }

void TileParticleBurstEffect::Follow()
{
    if (!m_targetTransform) return;
    GetTransform().SetPosition(m_targetTransform->GetPosition());
    GetTransform().SetRotation(m_targetTransform->GetRotation());
}

void TileParticleSparks::OnStart()
{
    // Only the player who has played the booster sees the sparks.
    if (auto* tile = GetFirstTarget<ActiveLetterTile>(); tile && IsLocalPlayer()) {
        m_tileTarget = tile->GetObject();
        m_sparkSystem->SetSurface(&tile->GetTilebackMesh()); // where the sparks begin
        m_sparkSystem->Play();
    }
    // Also reached when nothing was played, so that the effect ends for the other player too.
    StartSequence(EndAfter(*m_sparkSystem));
}

void TileParticleSparks::OnUpdate()
{
    if (m_tileTarget) GetTransform().SetPosition(m_tileTarget->GetTransform().GetPosition());
}
