#include "ui/scrolling/RubberBand.h"

#include "platform/motion/SmoothDamp.h"
#include "platform/objects/Time.h"

#include <algorithm>
#include <cmath>

bool RubberBand::Step(float& position, float& velocity, float lowest, float highest)
{
    constexpr float SmoothTime = 0.2f; // seconds that the way back takes, roughly

    const float target = std::clamp(position, lowest, highest); // the nearest position that isn't beyond an end
    if (!m_isActive) {
        if (position == target) return false;
        m_isActive = true;
        m_velocity = velocity;
    }
    velocity = 0;
    position = SmoothDamp(position, target, m_velocity, SmoothTime, Time::Delta());
    // Checks the distance, too: where the content turns back, it is slow as well, but far from its end.
    if (std::abs(m_velocity) < 1 && std::abs(position - target) < 1) {
        position = target;
        m_isActive = false;
    }
    return true;
}

float RubberBand::Stretch(float position, float lowest, float highest, float part)
{
    const float end = std::clamp(position, lowest, highest);
    return end + (position - end) * part;
}
