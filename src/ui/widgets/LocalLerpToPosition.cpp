/*
 * Moves an object in two ways: as a timed sequence in local space that ends exactly on its target,
 * or by one small step per call towards a position in the world. Both first stop the running
 * sequences, so a step also cancels a return.
 */
#include "ui/widgets/LocalLerpToPosition.h"

#include "platform/objects/Time.h"
#include "platform/objects/Transform.h"

#include <glm/gtc/quaternion.hpp>

#include <algorithm>

REGISTER_COMPONENT(LocalLerpToPosition)

namespace {

const Quaternion Upright(1, 0, 0, 0); // no rotation

// Returns the rotation after the part `done` of the shorter way from `from` to upright.
Quaternion TowardsUpright(Quaternion from, float done)
{
    // A quaternion and its negative are the same rotation; the one with a positive `w` is nearer
    // to upright.
    if (from.w < 0) from = -from;
    return glm::normalize(from * (1 - done) + Upright * done);
}

} // namespace

void LocalLerpToPosition::StartReturnLocal(Vector3 toValue, float overTime, std::function<void()> onComplete)
{
    StopAllSequences();
    StartSequence(ReturnLocal(toValue, overTime, std::move(onComplete)));
}

Sequence LocalLerpToPosition::ReturnLocal(Vector3 toValue, float overTime, std::function<void()> onComplete)
{
    Transform& transform = GetTransform();
    const Vector3 position = transform.GetLocalPosition();
    const Quaternion rotation = transform.GetLocalRotation();
    // Only x is read, so the object is taken to be scaled evenly.
    const float scale = transform.GetLocalScale().x;
    for (float time = 0; time < overTime; time += Time::Delta()) {
        const float done = m_animCurve.At(std::clamp(time / overTime, 0.0f, 1.0f));
        const float doneAtMost1 = std::clamp(done, 0.0f, 1.0f); // only the position may move beyond its target
        transform.SetLocalPosition(Lerp(position, toValue, done));
        transform.SetLocalRotation(TowardsUpright(rotation, doneAtMost1));
        transform.SetLocalScale(Lerp(scale, 1, doneAtMost1));
        co_await NextFrame();
    }
    // Sets the exact end, which the loop doesn't reach. If `overTime` is 0, the loop is skipped
    // and the object jumps here.
    transform.SetLocalPosition(toValue);
    transform.SetLocalRotation(Upright);
    transform.SetLocalScale(1);
    if (onComplete) onComplete();
}

void LocalLerpToPosition::MoveTowards(Vector3 toValue)
{
    StopAllSequences();
    Transform& transform = GetTransform();
    // At speed 5, a frame of 0.02 seconds covers 0.1 of the remaining way. The clamp keeps a long
    // frame from overshooting.
    const float done = std::clamp(m_moveTowardsSpeed * Time::Delta(), 0.0f, 1.0f);
    transform.SetPosition(Lerp(transform.GetPosition(), toValue, done));

    const Quaternion rotation = transform.GetLocalRotation();
    // The farther the object is from upright, the faster it rotates.
    const float maxAngle = m_rotateTowardsSpeed * Time::Delta() * glm::length(transform.GetLocalEulerAngles());
    // Rounding may lift `w` slightly above 1, where `acos` has no result.
    const float angle = glm::degrees(2 * std::acos(std::min(1.0f, std::abs(rotation.w))));
    if (angle > 0) transform.SetLocalRotation(glm::slerp(rotation, Upright, std::min(1.0f, maxAngle / angle)));
}
