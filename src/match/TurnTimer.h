#pragma once

#include "platform/objects/Component.h"

#include <cstdint>

// The clock of the current turn.
class TurnTimer : public Component {
public:
    // Holds the clock still for a while.
    void FreezeTime(float seconds) { m_freezeDuration += static_cast<int64_t>(seconds * 1000); }
    // Milliseconds that are still to come.
    int64_t GetFreezeDuration() const { return m_freezeDuration; }

private:
    int64_t m_freezeDuration = 0;
    PUBLISH(TurnTimer, Component)
};
