#pragma once

#include "platform/objects/Component.h"
#include "platform/objects/Math.h"

#include <array>

// A streak of time that flies from the clock to a player's panel, or back, and ends there.
class TimeTrail : public Component {
public:
    void SetupTrail(Vector3 targetPosition, float duration);
    void SetupTrail(const Transform& target, float duration);
    void StartTrail();

private:
    std::array<Vector3, 2> m_path{};
    float m_trailDuration = 0;
    PUBLISH(TimeTrail, Component)
};
