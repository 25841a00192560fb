#pragma once

#include "match/tiles/BoosterModifier.h"

class ActiveLetterTileModifier;

// Opens the lock over a tile at the beginning of a turn. A component of the lock's object.
class TurnModifier : public BoosterModifier {
public:
    void SetupTurnModifier(ActiveLetterTileModifier& tileModifiers, int id, int turnIndex);

private:
    void Act() override;

    Ref<ActiveLetterTileModifier> m_tileModifiers;
    int m_id = 0; // of the lock, among the modifiers of its tile
    PUBLISH(TurnModifier, BoosterModifier)
};
