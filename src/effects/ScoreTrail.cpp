/*
 * Plans a bent path to a target and later flies an object along it, with a sound at both ends.
 * `SetupTrail` must come before `StartTrail`, which uses the stored path and duration.
 */
#include "effects/ScoreTrail.h"

#include "platform/drawing/Trail.h"
#include "platform/motion/Tweens.h"
#include "platform/objects/Random.h"
#include "platform/objects/SceneObject.h"
#include "platform/sound/Audio.h"

#include <glm/geometric.hpp>

REGISTER_COMPONENT(ScoreTrail)

namespace {

constexpr Vector3 TowardsViewer{0, 0, -100};

} // namespace

void ScoreTrail::SetupTrail(const Transform& target, float duration)
{
    const Vector3 from = GetTransform().GetPosition();
    const Vector3 to = target.GetPosition();
    const Vector3 way = to - from;
    const float length = glm::length(way);
    // Perpendicular to the way: for a way along x, this is the y axis. The check avoids a division
    // by zero when the target is at the start.
    const Vector3 sideways = length > 0 ? glm::cross(Vector3(0, 0, 1), way / length) : Vector3(0);
    // Only the halfway point is moved aside, so the trail still ends in front of the target.
    m_path = {(from + to) / 2.0f + TowardsViewer + sideways * Random::Range(-m_bend, m_bend), to + TowardsViewer};
    m_trailDuration = duration;
}

void ScoreTrail::StartTrail()
{
    constexpr int PathResolution = 5;

    Audio::Post("TILE_TRAIL_START", &GetObject());
    MoveAlong(GetTransform(), m_path, m_trailDuration, Ease::InOutCubic, PathKind::CatmullRom, PathResolution)
        .OnComplete([this] {
            Audio::Post("TILE_TRAIL_HIT_TARGET", &GetObject());
            GetObject().DestroyLater(GetComponent<Trail>()->GetLifetime()); // when the streak has faded
        });
}
