#pragma once

#include "match/tiles/BoosterModifier.h"

class BoosterCard;

// Gives a locked booster card back to its player.
class LockCardModifier : public BoosterModifier {
public:
    void SetupTurnModifier(int turnIndex, BoosterCard& card);

private:
    void Act() override;

    Ref<BoosterCard> m_card;
    PUBLISH(LockCardModifier, BoosterModifier)
};
