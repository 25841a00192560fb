/*
 * Plays what happens when something lands on the board. The effects based on `BaseEffect` work on
 * their first target and end at once if there is none, so that no idle object stays behind.
 * `RockShatterEffect` is a plain component without targets: it works on the pieces listed in its
 * template and relies on the effect around it for its position.
 */
#include "boosters/effects/BoardImpactEffects.h"

#include "match/board/ActiveBoardBlocker.h"
#include "match/board/BoardSquare.h"
#include "platform/drawing/ParticleSystem.h"
#include "platform/drawing/Trail.h"
#include "platform/log/Debug.h"
#include "platform/motion/Shard.h"
#include "platform/objects/Random.h"
#include "platform/objects/SceneObject.h"
#include "platform/objects/Time.h"
#include "ui/activators/SceneObjectExtensions.h"

#include <glm/geometric.hpp>

#include <algorithm>

REGISTER_COMPONENT(RockDropEffect)
REGISTER_COMPONENT(TargetDropEffect)
REGISTER_COMPONENT(MeteorExplosionEffect)
REGISTER_COMPONENT(RockShatterEffect)

namespace {

constexpr Vector3 FallHeight{0, 900, 0};
constexpr float TrailTime = 1; // seconds until the trail has gone, after the fall
constexpr float FlashTime = 0.5f;
constexpr float SmokeTime = 5; // until the last smoke has gone

} // namespace

void RockDropEffect::OnStart()
{
    const auto* square = GetFirstTarget<BoardSquare>();
    // The stone or ice block lies on the square already, but is still hidden.
    if (ActiveBoardBlocker* blocker = square ? square->GetCurrentBlocker() : nullptr) {
        Debug::Log("START STONE EFFECT");
        SceneObjectExtensions::CustomActivate(blocker->GetObject(), true);
    }
    DestroyWithDelay(0);
}

void TargetDropEffect::OnStart()
{
    if (const SceneObject* target = GetFirstTarget())
        StartSequence(Fall(target->GetTransform().GetPosition()));
    else
        DestroyWithDelay(0);
}

Sequence TargetDropEffect::Fall(Vector3 endPosition)
{
    const Vector3 startPosition = endPosition + FallHeight;
    GetTransform().SetPosition(startPosition);
    // Without this, the trail could draw a streak from the object's earlier position to the start
    // of the fall.
    m_trail->Clear();
    for (float time = 0; time < m_duration;) {
        time += Time::Delta();
        // The limit makes the drop land exactly on the square: 0.4 seconds of a 0.35 second fall
        // would otherwise carry it past the end.
        GetTransform().SetPosition(Lerp(startPosition, endPosition, std::min(time / m_duration, 1.0f)));
        co_await NextFrame();
    }
    m_spriteRenderer->SetEnabled(false);
    // Only the sprite is hidden at the landing. The object has to stay until its trail has faded.
    DestroyWithDelay(TrailTime);
}

void MeteorExplosionEffect::OnStart()
{
    const SceneObject* target = GetFirstTarget();
    if (!target) {
        DestroyWithDelay(0);
        return;
    }
    GetTransform().SetPosition(target->GetTransform().GetPosition());
    m_smokeSystem->Play();
    m_sparksSystem->Play();
    StartSequence(Flash());
    // The smoke outlasts the flash of half a second, so it decides when the object goes.
    DestroyWithDelay(SmokeTime);
}

Sequence MeteorExplosionEffect::Flash()
{
    for (float time = 0; time < FlashTime; co_await NextFrame()) {
        time += Time::Delta();
        m_flare->SetColor(m_flareColor.WithAlpha(m_flareCurve.At(time / FlashTime)));
    }
}

Sequence RockShatterEffect::Shatter()
{
    GetObject().DestroyLater(m_lifeTime);
    co_await NextFrame(); // the effect that contains the pieces has to move to its target first
    // Taken after the wait, so the origin and the pieces are compared at their final place, both
    // in world space.
    const Vector3 origin = GetTransform().TransformPoint(m_shatterOrigin);
    for (const Ref<Shard>& shard : m_shards) {
        const Vector3 away = shard->GetTransform().GetPosition() - origin;
        // A piece exactly at the origin has no direction, and normalizing a zero vector would give
        // invalid numbers.
        if (away == Vector3(0)) continue;
        // Only the direction counts, not the distance from the origin. With the default values,
        // the impulse lies between 420 and 780.
        shard->AddImpulse(glm::normalize(away) * m_strength * (1 + Random::Range(-m_variation, m_variation)));
    }
}
