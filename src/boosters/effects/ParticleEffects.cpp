/*
 * Plays particles on, between or around the targets of an effect. `OnStart` begins the timing, as
 * sequences that resume once a frame or as a tween, and destruction is delayed to leave time for
 * particles still alive. Two of the effects copy their target's position again in `OnUpdate`,
 * while the lights of the spiral each run a sequence of their own.
 */
#include "boosters/effects/ParticleEffects.h"

#include "platform/drawing/ParticleSystem.h"
#include "platform/motion/Tweens.h"
#include "platform/objects/Random.h"
#include "platform/objects/Time.h"

#include <cmath>
#include <numbers>

REGISTER_COMPONENT(ParticleEffect)
REGISTER_COMPONENT(ParticleSparksEffect)
REGISTER_COMPONENT(ParticleSpiralEffect)

namespace {

constexpr float Pi = std::numbers::pi_v<float>;
constexpr int SpiralCount = 4;
constexpr float SpiralTime = 2;
constexpr float TimeBetweenSpirals = 0.15f;
constexpr float TrailTime = 0.5f; // until the trail of the last light has gone

} // namespace

void ParticleEffect::OnStart()
{
    Follow();
    StartSequence(Play());
}

void ParticleEffect::Follow()
{
    // Without a target the effect keeps its last position.
    if (const SceneObject* target = GetFirstTarget(); target && instanceType == EffectInstanceCount::OneForEachTarget)
        GetTransform().SetPosition(target->GetTransform().GetPosition());
}

Sequence ParticleEffect::Play()
{
    Transform& transform = m_particles->GetTransform();
    if (instanceType == EffectInstanceCount::One) transform.SetPosition(m_startPosition);
    m_particles->Play();
    // The wait stands in the loop's header so that `continue` reaches it too. Otherwise the loop
    // would run through within one frame.
    for (float time = 0; time < m_duration; co_await NextFrame()) {
        time += Time::Delta();
        if (instanceType != EffectInstanceCount::One) continue; // `Follow` keeps the particles on their target
        // The last step can pass 1: with a duration of 1, 0.99 + 0.02 gives 1.01. The position is
        // clamped for this, the scale isn't.
        const float done = time / m_duration;
        transform.SetPosition(
            Lerp(m_startPosition, m_endPosition, std::clamp(m_positionOverTime.At(done), 0.0f, 1.0f)));
        transform.SetLocalScale(m_scaleOverTime.At(done));
    }
    m_particles->Stop();
    DestroyWithDelay(m_destroyDelay);
}

void ParticleSparksEffect::OnStart()
{
    // Scheduled before the check for a target, so that an effect that plays nothing ends as well.
    // The lifetime is added for sparks emitted at the last moment.
    DestroyWithDelay(m_duration + m_sparkSystem->GetLifetime());
    if (instanceType != EffectInstanceCount::OneForEachTarget || !GetFirstTarget()) return;
    Follow();
    m_sparkSystem->Play();
    // The scale is 1 already, so this only serves as a timer.
    ScaleTo(GetTransform(), 1, m_duration).OnComplete(this, [this] { m_sparkSystem->Stop(); });
}

void ParticleSparksEffect::Follow()
{
    if (const SceneObject* target = GetFirstTarget()) GetTransform().SetPosition(target->GetTransform().GetPosition());
}

// ---- spiral: lights that circle round the middle of the screen, and end on the targets ----

void ParticleSpiralEffect::OnStart()
{
    for (int i = 0; i < SpiralCount; ++i)
        StartSequence(Fly(i));
    // 2 + 4 * 0.15 + 0.5 = 3.1 seconds. The last light starts after 0.45 and arrives after about
    // 2.45.
    DestroyWithDelay(SpiralTime + SpiralCount * TimeBetweenSpirals + TrailTime);
}

Vector3 ParticleSpiralEffect::PositionOfTarget(int index) const
{
    if (targets.empty()) return {0, 0, 0}; // the middle of the screen
    // Targets are shared out in turn: with three of them, lights 0 and 3 both end on the first.
    const Ref<SceneObject>& target = targets[static_cast<size_t>(index) % targets.size()];
    return target ? target->GetTransform().GetPosition() : Vector3(0);
}

Sequence ParticleSpiralEffect::Fly(int index)
{
    // Odd lights circle anticlockwise and even ones clockwise, by 1 to 1.2 turns in the two
    // seconds.
    const float speed = (index % 2 == 1 ? Pi : -Pi) * Random::Range(1.0f, 1.2f);
    const float sway = 80 * Random::Range(0.85f, 1.9f), phase = 0.35f * Random::Range(0.5f, 1.5f);
    const float swaySpeed = Random::Range(0.5f, 1.5f);
    co_await Seconds(TimeBetweenSpirals * static_cast<float>(index));

    Transform& light = SceneObject::Instantiate(*m_particleTemplate, &GetObject()).GetTransform();
    for (float time = 0; time < SpiralTime; co_await NextFrame()) {
        time += Time::Delta();
        const float angle = 0.75f * Pi + speed * time + phase * static_cast<float>(index);
        // The cosine starts at 1, so each light begins at its widest, 308 to 392 from the middle.
        const float radius = 240 + sway * std::cos(swaySpeed * time);
        const Vector3 spiral(std::cos(angle) * radius, std::sin(angle) * radius, -200); // in front of the tiles
        light.SetPosition(Lerp(spiral, PositionOfTarget(index), m_lerpCurve.At(time / SpiralTime)));
    }
}
