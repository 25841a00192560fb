#pragma once

#include "platform/objects/Component.h"

class Turn;

// An action of a booster that takes place in a later turn: once, when the turn begins, or at its end if this device has
// missed the beginning.
class BoosterModifier : public Component {
public:
    // Returns the index of the turn in which the action takes place.
    int GetTurn() const { return m_turnToUnlock; }

protected:
    void WaitForTurn(int turnIndex);
    virtual void Act() = 0;

private:
    void OnTurn(const Turn& turn);

    int m_turnToUnlock = -1;
    PUBLISH(BoosterModifier, Component)
};
