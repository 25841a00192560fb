#pragma once

#include "platform/objects/Component.h"

class Turn;

// What a booster does later: acts once, when the turn with that index begins; at its end, if this device has missed the
// begin.
class BoosterModifier : public Component {
public:
    int GetTurn() const { return m_turnToUnlock; }

protected:
    void WaitForTurn(int turnIndex);
    virtual void Act() = 0;

private:
    void OnTurn(const Turn& turn);

    int m_turnToUnlock = -1;
    PUBLISH(BoosterModifier, Component)
};
