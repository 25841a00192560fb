#pragma once

#include "platform/motion/Curve.h"
#include "platform/objects/Component.h"

#include <functional>

// Moves a dragged object after the finger, and back to its place.
class LocalLerpToPosition : public Component {
public:
    // Moves it to a place relative to its parent, upright and at its full size.
    void StartReturnLocal(Vector3 toValue, float overTime, std::function<void()> onComplete = {});
    // One frame's step towards a place in the world; called each frame.
    void MoveTowards(Vector3 toValue);

private:
    Sequence ReturnLocal(Vector3 toValue, float overTime, std::function<void()> onComplete);

    Curve m_animCurve;
    float m_moveTowardsSpeed = 5;
    float m_rotateTowardsSpeed = 5;
    PUBLISH(LocalLerpToPosition, Component, m_animCurve, m_moveTowardsSpeed, m_rotateTowardsSpeed)
};
