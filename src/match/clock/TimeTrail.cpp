/*
 * Sends its object along a randomly bent path to a target, then posts a sound and destroys the
 * object. `SetupTrail` must come before `StartTrail`, and after the object was placed, since it
 * measures the path from the current position.
 */
#include "match/clock/TimeTrail.h"

#include "platform/drawing/Trail.h"
#include "platform/motion/Tweens.h"
#include "platform/objects/Random.h"
#include "platform/objects/SceneObject.h"
#include "platform/sound/Audio.h"

#include <glm/geometric.hpp>

REGISTER_COMPONENT(TimeTrail)

namespace {

constexpr Vector3 TowardsViewer(0, 0, -100);
constexpr float MaxBend = 0.2f; // to either side, as a part of the path's length
constexpr int PathResolution = 5;

} // namespace

void TimeTrail::SetupTrail(const Transform& target, float duration) { SetupTrail(target.GetPosition(), duration); }

void TimeTrail::SetupTrail(Vector3 targetPosition, float duration)
{
    const Vector3 start = GetTransform().GetPosition();
    const float length = glm::distance(start, targetPosition);
    const float bend = Random::Range(-MaxBend * length, MaxBend * length);
    // The cross product gives the direction at right angles to a flat path: (1, 0, 0) yields (0,
    // 1, 0). A path without length has no direction, and dividing by 0 would spoil the points.
    const Vector3 side =
        length > 0 ? glm::cross(Vector3(0, 0, 1), (targetPosition - start) / length) : Vector3(0, 0, 0);
    m_path = {(start + targetPosition) / 2.0f + TowardsViewer + side * bend, targetPosition + TowardsViewer};
    m_trailDuration = duration;
}

void TimeTrail::StartTrail()
{
    MoveAlong(GetTransform(), {m_path.begin(), m_path.end()}, m_trailDuration, Ease::InOutCubic, PathKind::CatmullRom,
              PathResolution)
        .OnComplete([this] {
            Audio::Post("TILE_TRAIL_HIT_TARGET");
            const Trail* trail = GetComponentInChildren<Trail>();
            // The object outlives its arrival by the trail's lifetime, so that the streak can fade
            // out.
            GetObject().DestroyLater(trail ? trail->GetLifetime() : 0);
        });
}
