#pragma once

#include "boosters/effects/BaseEffect.h"

class TimeTrail;

// Time flies from the player who lends it to the clock.
class BorrowTimeEffect : public BaseEffect {
protected:
    void OnStart() override;

private:
    Sequence Borrow();

    Ref<TimeTrail> m_trailTemplate;
    int32_t m_iterations = 5;
    int32_t m_turn = 1;   // boosters tell these two, but it
    float m_duration = 1; // looks the same for any of them
    PUBLISH(BorrowTimeEffect, BaseEffect, m_trailTemplate, m_iterations, m_turn, m_duration)
    PROPERTIES(BorrowTimeEffect, ("iterations", m_iterations), ("turn", m_turn), ("duration", m_duration))
};
