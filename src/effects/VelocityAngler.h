#pragma once

#include "platform/objects/Component.h"
#include "platform/objects/Math.h"

// Tilts an object while it moves: the faster it moves, the more. Does nothing until `TurnOfAt` sets a time.
class VelocityAngler : public Component {
public:
    // Turns the tilting off at that time (of `Time::Now`), and on until then. The object keeps its last angle.
    void TurnOfAt(double time) { m_turnOfAt = time; }

protected:
    void OnEnable() override;
    void OnUpdate() override;

private:
    Ref<Transform> m_transformToRotate;
    float m_maxAngle = 6;                    // degrees
    float m_velocityPerAngleIncrease = 0.1f; // degrees for each unit moved
    float m_damping = 12;                    // per second; the higher, the sooner the angle returns to 0
    double m_turnOfAt = 0;
    Vector3 m_previousPosition{0, 0, 0};
    Vector3 m_currentAngle{0, 0, 0};
    PUBLISH(VelocityAngler, Component, m_transformToRotate, m_maxAngle, m_velocityPerAngleIncrease, m_damping,
            m_turnOfAt)
};
