/*
 * Draws ropes by showing only a part of a spline, given by a start and a length. The thrown rope
 * does its work in `OnUpdate`: it moves the control points to make waves, and slides the visible
 * part along the curve until it has left. The knot keeps its curve and lets a sequence lengthen
 * the visible part, hold the loop and shrink it.
 */
#include "boosters/effects/RopeEffects.h"

#include "effects/CatmullRomSpline.h"
#include "platform/motion/Tweens.h"
#include "platform/objects/Time.h"

#include <algorithm>
#include <cmath>

REGISTER_COMPONENT(RopeEffect)
REGISTER_COMPONENT(RopeKnotEffect)

namespace {

// They are 300 apart, so seven reach from y = -600 to y = 1200.
constexpr int RopePoints = 7;
constexpr float TieTime = 0.35f, HoldTime = 0.9f, LoosenTime = 0.2f;

// The points of the rope's curve, from the bottom to the top. The rope waves about them.
Vector3 RestPoint(int index) { return {0, -600 + 300 * index, 0}; }

} // namespace

// ---- rope ----

void RopeEffect::OnStart()
{
    if (!IsLocalPlayer()) GetTransform().SetLocalEulerAngles({0, 0, 180}); // thrown from the other side
    std::vector<Vector3> points;
    for (int i = 0; i < RopePoints; ++i)
        points.push_back(RestPoint(i));
    // The points must exist before `OnUpdate`, which overwrites them by index.
    m_spline->CreateSpline(std::move(points));
    OnUpdate();
}

void RopeEffect::OnUpdate()
{
    const auto now = static_cast<float>(Time::Now());
    CatmullRomCurve& curve = m_spline->GetCurve();
    for (int i = 0; i < RopePoints; ++i) {
        const auto phase = static_cast<float>(2 * i);
        // Neighbouring points are 2 radians apart in phase, so they swing at different moments and
        // the rope looks wavy rather than moving as a whole.
        curve.ControlPoints()[i] =
            RestPoint(i) + Vector3(200 * std::sin(2 * now + phase), 20 * std::cos(2 * now - phase), 0);
    }
    m_time += Time::Delta();
    const float done = std::min(m_time / m_duration, 1.0f);
    // The rope slides along the whole curve. Positions on a curve count its segments.
    m_spline->SetStartAndLength(Lerp(-m_length, curve.GetLength(), done), m_length);
    // `std::min` returns exactly 1 once the time is up, so comparing for equality works.
    if (done == 1) DestroyWithDelay(0);
}

// ---- knot ----

void RopeKnotEffect::OnStart()
{
    constexpr float Corner = 30, Side = 50; // distances from the middle of a square loop with blunt corners
    // The corners go clockwise from the bottom left, and the list begins and ends in the middle of
    // the bottom side.
    m_spline->CreateSpline({{0, -Side, 0},
                            {-Corner, -Side, 0},
                            {-Side, -Corner, 0},
                            {-Side, Corner, 0},
                            {-Corner, Side, 0},
                            {Corner, Side, 0},
                            {Side, Corner, 0},
                            {Side, -Corner, 0},
                            {Corner, -Side, 0},
                            {0, -Side, 0}});
    // This happens once, so the loop doesn't follow a target that moves later. Without a target it
    // is tied where the effect already is.
    if (const SceneObject* target = GetFirstTarget()) {
        const Transform& transform = target->GetTransform();
        GetTransform().SetPosition(transform.GetPosition() + Vector3(0, 0, -10));
        GetTransform().SetRotation(transform.GetRotation());
        GetTransform().SetLocalScale(transform.GetScale() * Vector3(m_size, 1));
    }
    StartSequence(Tie());
}

Sequence RopeKnotEffect::Tie()
{
    const float length = m_spline->GetCurve().GetLength();
    for (float time = 0; time < TieTime; co_await NextFrame()) {
        time += Time::Delta();
        // At least 1% is shown, so the strip never has zero length, and the upper limit makes the
        // last step end on the whole loop.
        m_spline->SetStartAndLength(0, length * std::clamp(time / TieTime, 0.01f, 1.0f));
    }
    // Not awaited: its 0.3 seconds pass within `HoldTime`, before `ScaleTo` changes the same
    // scale.
    PunchScale(GetTransform(), GetTransform().GetLocalScale() * Vector3(-0.12f, -0.12f, 0), /*duration=*/0.3f);
    co_await Seconds(HoldTime);
    co_await ScaleTo(GetTransform(), 0, LoosenTime, Ease::InBack);
    DestroyWithDelay(0);
}
