/*
 * Discards a tile once the awaited turn has come, unless the tile is gone or locked on the board
 * by then, and afterwards removes itself.
 */
#include "match/tiles/DiscardModifier.h"

#include "match/tiles/ActiveLetterTile.h"
#include "platform/objects/SceneObject.h"

REGISTER_COMPONENT(DiscardModifier)

void DiscardModifier::SetupModifier(int turnIndex, ActiveLetterTile& tile)
{
    m_tile = tile;
    WaitForTurn(turnIndex);
}

void DiscardModifier::Act()
{
    if (m_tile && !m_tile->IsLockedOnBoard()) m_tile->DiscardTile(ActiveLetterTile::AnimationOptions::DiscardEffect);
    SceneObject::Destroy(*this);
}
