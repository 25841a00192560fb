#include "boosters/effects/GlowEffects.h"

#include "platform/drawing/Renderer.h"
#include "platform/motion/Tweens.h"
#include "platform/objects/Time.h"

REGISTER_COMPONENT(GlowEffect)
REGISTER_COMPONENT(GeneralGlowEffect)
REGISTER_COMPONENT(GeneralTargetEffect)

namespace {

constexpr float Lifetime = 3;
constexpr float FadeTime = 0.3f;

} // namespace

void GlowEffect::OnStart()
{
    GetTransform().SetLocalScale({m_scale, m_scale, 1}); // with a target, `Follow` sets the size instead
    if (GetFirstTarget()) {
        Follow();
        m_meshRenderer->GetMaterial().SetColor("_Color1", m_innerColor);
        m_meshRenderer->GetMaterial().SetColor("_Color2", m_outerColor);
    }
    m_meshRenderer->SetColor(Color().WithAlpha(0));
    AlphaTo(*m_meshRenderer, 1, FadeTime);
    AlphaTo(*m_meshRenderer, 0, FadeTime).SetDelay(Lifetime - FadeTime);
    DestroyWithDelay(Lifetime);
}

void GlowEffect::Follow()
{
    const SceneObject* target = GetFirstTarget();
    if (!target) return;
    constexpr Vector3 InFront(0, -10, -75);                           // of the tile
    const float size = m_scale * target->GetTransform().GetScale().x; // a tile grows on its way to the board
    GetTransform().SetLocalScale({size, size, 1});
    GetTransform().SetPosition(target->GetTransform().GetPosition() + InFront);
}

void GeneralGlowEffect::OnStart()
{
    if (!targets.empty()) {
        m_meshRenderer->GetMaterial().SetColor("_Color1", m_innerColor);
        m_meshRenderer->GetMaterial().SetColor("_Color1_2", m_outerColor);
    }
    if (!IsLocalPlayer()) GetTransform().SetLocalEulerAngles({0, 0, 180}); // the other player sits at the upper edge
    DestroyWithDelay(m_lifetime);
}

void GeneralGlowEffect::OnUpdate()
{
    m_time += Time::Delta();
    // The third value, the seconds since the start, fades the picture in and out.
    m_meshRenderer->GetMaterial().SetVector("_TextureOffset", Vector4(m_time * m_speedX, m_time * m_speedY, m_time, 0));
}

void GeneralTargetEffect::OnStart()
{
    Follow();
    DestroyWithDelay(m_lifetime);
}

void GeneralTargetEffect::Follow()
{
    if (const SceneObject* target = GetFirstTarget())
        GetTransform().SetPosition(target->GetTransform().GetPosition() + m_positionOffset);
}
