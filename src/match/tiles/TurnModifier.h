#pragma once

#include "match/tiles/BoosterModifier.h"

class ActiveLetterTileModifier;

// On the lock that lies over a tile: opens it.
class TurnModifier : public BoosterModifier {
public:
    void SetupTurnModifier(ActiveLetterTileModifier& tileModifiers, int id, int turnIndex);

private:
    void Act() override;

    Ref<ActiveLetterTileModifier> m_tileModifiers;
    int m_id = 0;
    PUBLISH(TurnModifier, BoosterModifier)
};
