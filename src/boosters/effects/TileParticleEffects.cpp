#include "boosters/effects/TileParticleEffects.h"

#include "match/tiles/ActiveLetterTile.h"
#include "platform/drawing/ParticleSystem.h"
#include "platform/objects/SceneObject.h"
#include "platform/objects/Transform.h"

REGISTER_COMPONENT(TileParticleBurstEffect)
REGISTER_COMPONENT(TileParticleSparks)

namespace {

ActiveLetterTile* FirstTile(const BaseEffect& effect)
{
    return effect.targets.empty() || !effect.targets.front() ? nullptr
                                                             : effect.targets.front()->GetComponent<ActiveLetterTile>();
}

} // namespace

void TileParticleBurstEffect::OnStart()
{
    const ActiveLetterTile* tile = FirstTile(*this);
    if (!tile) return;
    m_targetTransform = tile->GetTilebackMesh().GetTransform();
    Follow();
    m_particleSystem->Play();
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
    ActiveLetterTile* tile = FirstTile(*this);
    if (!tile || !IsLocalPlayer()) return;
    m_tileTarget = tile->GetObject();
    m_sparkSystem->SetSurface(&tile->GetTilebackMesh());
    m_sparkSystem->Play();
}

void TileParticleSparks::OnUpdate()
{
    if (m_tileTarget) GetTransform().SetPosition(m_tileTarget->GetTransform().GetPosition());
}
