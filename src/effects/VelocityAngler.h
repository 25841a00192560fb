#pragma once

#include "platform/objects/Component.h"
#include "platform/objects/Math.h"

// Leans a moving object into its movement.
class VelocityAngler : public Component {
public:
    // It follows the movement until that time, and keeps its last angle from then on.
    void TurnOfAt(double time) { m_turnOfAt = time; }

protected:
    void OnEnable() override;
    void OnUpdate() override;

private:
    Ref<Transform> m_transformToRotate;
    float m_maxAngle = 6;                    // degrees
    float m_velocityPerAngleIncrease = 0.1f; // degrees for each unit moved
    float m_damping = 12;                    // the part of the angle that is lost in a second, for small values
    double m_turnOfAt = 0;
    Vector3 m_previousPosition{0, 0, 0};
    Vector3 m_currentAngle{0, 0, 0};
    PUBLISH(VelocityAngler, Component, m_transformToRotate, m_maxAngle, m_velocityPerAngleIncrease, m_damping,
            m_turnOfAt)
};
