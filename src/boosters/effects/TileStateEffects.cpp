#include "boosters/effects/TileStateEffects.h"

#include "match/board/ActiveBoardBlocker.h"
#include "match/tiles/ActiveLetterTile.h"
#include "match/tiles/ActiveLetterTileModifier.h"
#include "platform/objects/SceneObject.h"

REGISTER_COMPONENT(DrawTileEffect)
REGISTER_COMPONENT(TileRefreshEffect)
REGISTER_COMPONENT(ActiveTileModifierEffect)
REGISTER_COMPONENT(BoardBlockerRemovalEffect)
REGISTER_COMPONENT(PeekTileEffect)

namespace {

constexpr float PeekTime = 5;

// Null when there is none, or it is gone by now.
template <class T>
T* FirstTarget(const BaseEffect& effect)
{
    return effect.targets.empty() || !effect.targets.front() ? nullptr : effect.targets.front()->GetComponent<T>();
}

} // namespace

void DrawTileEffect::OnStart()
{
    if (auto* tile = FirstTarget<ActiveLetterTile>(*this))
        if (PlayerHand* hand = tile->GetMostRecentHand(); hand && (tile->IsInitialState() || tile->IsInHand()))
            tile->DrawToHandEffect(*hand);
    DestroyWithDelay(0);
}

void TileRefreshEffect::OnStart()
{
    for (const Ref<SceneObject>& target : targets)
        if (auto* tile = target ? target->GetComponent<ActiveLetterTile>() : nullptr) tile->Refresh();
    DestroyWithDelay(0);
}

void ActiveTileModifierEffect::OnStart()
{
    if (auto* tile = FirstTarget<ActiveLetterTile>(*this)) tile->GetTileModifier()->ActivateLastModifierAnimation();
    DestroyWithDelay(0);
}

void BoardBlockerRemovalEffect::OnStart()
{
    if (auto* blocker = FirstTarget<ActiveBoardBlocker>(*this)) blocker->AnimateDestroy();
    DestroyWithDelay(0);
}

void PeekTileEffect::OnStart()
{
    if (auto* tile = FirstTarget<ActiveLetterTile>(*this)) {
        tile->Peek(true);
        tile->CallLater(PeekTime, [tile] { tile->Peek(false); });
    }
    DestroyWithDelay(0);
}
