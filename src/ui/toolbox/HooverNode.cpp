#include "ui/toolbox/HooverNode.h"

#include "platform/motion/Tweens.h"
#include "platform/objects/Random.h"

#include <cmath>

REGISTER_COMPONENT(HooverNode)

void HooverNode::OnStart()
{
    if (m_hooverActive) return;
    m_hooverActive = true;
    PlayHooverEffectX();
    PlayHooverEffectY();
    PlayHooverRotateEffect();
}

float HooverNode::RandomOffset() const { return Random::Range(-m_hooverScale, m_hooverScale); }
// For a time scale of 1: half a second, and half a second more for each unit.
float HooverNode::DurationTo(float from, float to) const { return m_timeScale * (std::abs(from - to) * 0.5f + 0.5f); }

// The way along x alone decides how long this takes.
void HooverNode::PlayHooverEffect()
{
    const Vector3 position(RandomOffset(), RandomOffset(), 0);
    MoveLocalTo(*m_hooverNode, position, DurationTo(m_hooverNode->GetLocalPosition().x, position.x), Ease::InOutSine);
}

void HooverNode::PlayHooverEffectX()
{
    const float x = RandomOffset();
    MoveLocalTo(*m_hooverNode, Axis::X, x, DurationTo(m_hooverNode->GetLocalPosition().x, x), Ease::InOutSine)
        .OnComplete(this, &HooverNode::PlayHooverEffectX);
}

void HooverNode::PlayHooverEffectY()
{
    const float y = RandomOffset();
    MoveLocalTo(*m_hooverNode, Axis::Y, y, DurationTo(m_hooverNode->GetLocalPosition().y, y), Ease::InOutSine)
        .OnComplete(this, &HooverNode::PlayHooverEffectY);
}

void HooverNode::PlayHooverRotateEffect()
{
    const float duration = Random::Range(0.5f, 1.0f) * 8 * m_timeScale; // 4 to 8 seconds for a time scale of 1
    Vector3 angles(0, 0, Random::Range(-2.0f, 2.0f));
    if (m_rotateY) {
        angles.x = Random::Range(-2.0f, 2.0f);
        angles.y = Random::Range(-5.0f, 5.0f);
    }
    RotateTo(*m_hooverNode, angles, duration, Ease::InOutSine).OnComplete(this, &HooverNode::PlayHooverRotateEffect);
}
