#pragma once

#include "platform/motion/Curve.h"
#include "platform/objects/Component.h"

#include <functional>

// Moves a dragged object towards the finger, and back to where it belongs.
class LocalLerpToPosition : public Component {
public:
    // Moves the object to a local position, where it is upright and has its full size.
    void StartReturnLocal(Vector3 toValue, float overTime, std::function<void()> onComplete = {});
    // Called each frame: moves the object a little towards a position in the world, and rotates it towards upright.
    void MoveTowards(Vector3 toValue);

private:
    Sequence ReturnLocal(Vector3 toValue, float overTime, std::function<void()> onComplete);

    Curve m_animCurve; // of the return: the part of the way that is done, by the part of the time
    // In each frame, `MoveTowards` covers this part of the remaining way, times the frame's seconds.
    float m_moveTowardsSpeed = 5;
    float m_rotateTowardsSpeed = 5;
    PUBLISH(LocalLerpToPosition, Component, m_animCurve, m_moveTowardsSpeed, m_rotateTowardsSpeed)
};
