/*
 * Turns the movement since the last frame into a tilt around x and y, which fades away when the
 * object rests. Each frame adds to the angle, damps it and limits it.
 */
#include "effects/VelocityAngler.h"

#include "platform/objects/Time.h"
#include "platform/objects/Transform.h"

#include <algorithm>
#include <cmath>

REGISTER_COMPONENT(VelocityAngler)

namespace {

constexpr float MinVisibleAngle = 0.001f; // degrees

} // namespace

// Otherwise the way covered while disabled would count as one sudden movement.
void VelocityAngler::OnEnable() { m_previousPosition = GetTransform().GetPosition(); }

void VelocityAngler::OnUpdate()
{
    const float seconds = Time::Delta();
    if (Time::Now() >= m_turnOfAt || seconds <= 0) return; // turned off, or no time has passed

    const Vector3 position = GetTransform().GetPosition();
    const Vector3 moved = position - m_previousPosition;
    m_previousPosition = position;
    const Vector3 before = m_currentAngle;
    m_currentAngle.y -= moved.x * m_velocityPerAngleIncrease; // degrees for each unit, despite the name
    m_currentAngle.x += moved.y * m_velocityPerAngleIncrease;
    // At 12 per second, a frame of 0.02 seconds removes 24 percent. The limit of 1 keeps a long
    // frame from swinging the angle past 0.
    m_currentAngle -= m_currentAngle * std::min(1.0f, seconds * m_damping);
    for (const int axis : {0, 1}) {
        m_currentAngle[axis] = std::clamp(m_currentAngle[axis], -m_maxAngle, m_maxAngle);
        // Damping alone only approaches 0. Setting it to 0 ends the updates below.
        if (std::abs(m_currentAngle[axis]) < MinVisibleAngle) m_currentAngle[axis] = 0;
    }
    if (m_currentAngle != before) m_transformToRotate->SetLocalEulerAngles(m_currentAngle);
}
