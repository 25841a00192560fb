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

} // namespace

void DrawTileEffect::OnStart()
{
    if (auto* tile = GetFirstTarget<ActiveLetterTile>())
        // Only a tile that is new or in the hand: one that is dragged or was laid meanwhile stays where it is.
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
    // Shows the mark or the lock that the tile has got last.
    if (auto* tile = GetFirstTarget<ActiveLetterTile>()) tile->GetTileModifier()->ActivateLastModifierAnimation();
    DestroyWithDelay(0);
}

void BoardBlockerRemovalEffect::OnStart()
{
    if (auto* blocker = GetFirstTarget<ActiveBoardBlocker>()) blocker->AnimateDestroy();
    DestroyWithDelay(0);
}

void PeekTileEffect::OnStart()
{
    if (auto* tile = GetFirstTarget<ActiveLetterTile>()) {
        tile->Peek(/*show=*/true);
        // The call belongs to the tile, since this effect ends now.
        tile->CallLater(PeekTime, [tile] { tile->Peek(/*show=*/false); });
    }
    DestroyWithDelay(0);
}
