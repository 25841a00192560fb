#pragma once

#include "match/tiles/BoosterModifier.h"

class ActiveLetterTile;

// Takes a tile away unless it was played in time.
class DiscardModifier : public BoosterModifier {
public:
    void SetupModifier(int turnIndex, ActiveLetterTile& tile);

private:
    void Act() override;

    Ref<ActiveLetterTile> m_tile;
    PUBLISH(DiscardModifier, BoosterModifier)
};
