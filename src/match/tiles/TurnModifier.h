#pragma once

#include "match/tiles/BoosterModifier.h"

class ActiveLetterTileModifier;

// Opens the lock that lies over a tile. Sits on the lock itself.
class TurnModifier : public BoosterModifier {
public:
    void SetupTurnModifier(ActiveLetterTileModifier& tileModifiers, int id, int turnIndex);

private:
    void Act() override;

    Ref<ActiveLetterTileModifier> m_tileModifiers;
    int m_id = 0;
    PUBLISH(TurnModifier, BoosterModifier)
};
