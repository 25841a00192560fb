#pragma once

#include "match/tiles/BoosterModifier.h"

class ActiveLetterTile;

// Discards a tile at the beginning of a turn, unless it was played before.
class DiscardModifier : public BoosterModifier {
public:
    void SetupModifier(int turnIndex, ActiveLetterTile& tile);

private:
    void Act() override;

    Ref<ActiveLetterTile> m_tile;
    PUBLISH(DiscardModifier, BoosterModifier)
};
