#include "boosters/cards/ShadowProjector.h"

#include "platform/drawing/Sprite.h"
#include "platform/motion/Tweens.h"

#include <algorithm>

REGISTER_COMPONENT(ShadowProjector)

namespace {

constexpr float AlphaAtRest = 0.4f;

} // namespace

void ShadowProjector::OnLateUpdate()
{
    const float height = std::max(-GetTransform().GetPosition().z, 0.0f);
    m_scaleNode->SetLocalScale(1 + height * m_scaleModifyPerZ);
    // `GetRotation` is a quaternion. Its x grows with the tilt.
    m_scaleNode->SetLocalPosition(
        {0, m_yModifyPerRootAngle * m_rootAngleNode->GetRotation().x - height * m_dropPerZ, 0});
}

void ShadowProjector::FadeIn(float duration, float delay)
{
    m_staticShadowMesh->SetAlpha(0);
    // The larger the shadow, the paler it is.
    AlphaTo(*m_staticShadowMesh, AlphaAtRest / m_scaleNode->GetLocalScale().x, duration).SetDelay(delay);
}

void ShadowProjector::FadeOut(float duration) { AlphaTo(*m_staticShadowMesh, 0, duration); }
