/*
 * Remembers a tile's modifier by its id and removes it when `Act` runs, with a sound only if the
 * removal reports success.
 */
#include "match/tiles/TurnModifier.h"

#include "match/tiles/ActiveLetterTileModifier.h"
#include "platform/sound/Audio.h"

REGISTER_COMPONENT(TurnModifier)

void TurnModifier::SetupTurnModifier(ActiveLetterTileModifier& tileModifiers, int id, int turnIndex)
{
    m_tileModifiers = tileModifiers;
    m_id = id;
    WaitForTurn(turnIndex);
}

void TurnModifier::Act()
{
    if (m_tileModifiers && m_tileModifiers->RemoveModifierWithId(m_id)) Audio::Post("UNLOCK_TILE");
}
