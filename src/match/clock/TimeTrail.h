#pragma once

#include "platform/objects/Component.h"
#include "platform/objects/Math.h"

#include <array>

// A streak of light that flies between the clock and a player's panel when a booster adds or removes time. It destroys
// itself once it has arrived and faded.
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
