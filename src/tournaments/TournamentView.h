#pragma once

#include "platform/objects/Component.h"
#include "platform/objects/WorldValue.h"

// The player's run through a tournament.
class TournamentView : public Component {
public:
    // Of this run of the game.
    static inline const WorldValue<bool> m_previousTournamentGameWasWon;

private:
    PUBLISH(TournamentView, Component)
};
