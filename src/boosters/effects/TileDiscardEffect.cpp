#include "boosters/effects/TileDiscardEffect.h"

#include "boosters/BoosterExecutionState.h"
#include "boosters/BoosterExecutionWrapper.h"
#include "match/state/ExecutableBooster.h"
#include "match/tiles/ActiveLetterTile.h"
#include "platform/drawing/ParticleSystem.h"
#include "platform/drawing/Renderer.h"
#include "platform/motion/Tweens.h"
#include "platform/objects/Random.h"
#include "platform/objects/SceneObject.h"
#include "platform/objects/Time.h"

#include <algorithm>

REGISTER_COMPONENT(TileDiscardEffect)

namespace {

constexpr float DissolveTime = 1;
constexpr float DriftTime = 1.7f;
constexpr float DustTime = 4;   // until the last dust has settled
constexpr int AboveOthers = 10; // a sorting order

} // namespace

void TileDiscardEffect::OnStart()
{
    m_tileTarget = GetFirstTarget<ActiveLetterTile>();
    if (m_tileTarget)
        Execute();
    else
        DestroyWithDelay(0);
}

void TileDiscardEffect::Discard(ActiveLetterTile& tile, bool faceUp)
{
    // In this effect, `IsLocalPlayer` only means that the tile rises and turns over, as one that lies face up does.
    SetIsLocalPlayer(faceUp);
    targets = {Ref(tile.GetObject())}; // `OnStart` then begins the animation
}

void TileDiscardEffect::OnUpdate()
{
    if (m_tileTarget) GetTransform().SetPosition(m_tileTarget->GetTransform().GetPosition());
}

void TileDiscardEffect::Execute() { StartSequence(DissolveAnimation(m_tileTarget, DissolveTime)); }

Sequence TileDiscardEffect::DissolveAnimation(Ref<ActiveLetterTile> tile, float duration)
{
    co_await Seconds(Random::Range(0.0f, 0.1f));
    if (tile) {
        tile->FadeOutShadow(/*duration=*/0.5f);
        if (IsLocalPlayer()) tile->FlipTile(/*duration=*/1);
        const float height = IsLocalPlayer() ? Random::Range(250.0f, 300.0f) : Random::Range(-50.0f, -25.0f);
        MoveBy(tile->GetTransform(), {0, height, 0}, DriftTime, Ease::OutCubic);
        co_await Seconds(0.2f);
    }
    if (tile) {
        if (m_dustSystem) m_dustSystem->Play();
        tile->HideLetter();
        Renderer& back = tile->GetTilebackMesh();
        back.SetMaterial(m_dissolveMaterial);
        back.SetSortingOrder(AboveOthers);
        back.GetMaterial().SetVector("_TextureOffset",
                                     Vector4(Random::Range(0.0f, 1.0f), Random::Range(0.0f, 1.0f), 0, 0));
    }
    for (float time = 0; tile && time < duration;) {
        time += Time::Delta();
        tile->GetTilebackMesh().GetMaterial().SetFloat("_DissolveAnimation", std::min(time / duration, 1.0f));
        co_await NextFrame();
    }
    if (tile) {
        // The booster may still have to send this tile to the other device, as one of its targets.
        if (executionState && executionState->m_executionWrapper)
            executionState->m_executionWrapper->executableBooster->KeepTargetAsRecord(*tile);
        tile->GetObject().Destroy();
    }
    DestroyWithDelay(DustTime);
}
