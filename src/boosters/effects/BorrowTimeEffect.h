#pragma once

#include "boosters/effects/BaseEffect.h"

class TimeTrail;

// Trails of light fly to the clock from the player whose time is borrowed.
class BorrowTimeEffect : public BaseEffect {
protected:
    void OnStart() override;

private:
    Sequence Borrow();

    Ref<TimeTrail> m_trailTemplate;
    int32_t m_iterations = 5; // the number of trails
    int32_t m_turn = 1;       // set by boosters, but not used
    float m_duration = 1;     // not used either
    PUBLISH(BorrowTimeEffect, BaseEffect, m_trailTemplate, m_iterations, m_turn, m_duration)
    SET_BY_BOOSTERS(BorrowTimeEffect, ("iterations", m_iterations), ("turn", m_turn), ("duration", m_duration))
};
