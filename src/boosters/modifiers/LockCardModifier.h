#pragma once

#include "match/tiles/BoosterModifier.h"

class BoosterCard;

// Unlocks a locked booster card when a later turn begins.
class LockCardModifier : public BoosterModifier {
public:
    void SetupTurnModifier(int turnIndex, BoosterCard& card);

private:
    void Act() override;

    Ref<BoosterCard> m_card;
    PUBLISH(LockCardModifier, BoosterModifier)
};
