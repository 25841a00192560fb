#include "boosters/effects/GlowEffects.h"

#include "platform/drawing/Renderer.h"
#include "platform/objects/Time.h"

REGISTER_COMPONENT(GlowEffect)
REGISTER_COMPONENT(GeneralGlowEffect)
REGISTER_COMPONENT(GeneralTargetEffect)

void GlowEffect::OnStart()
{
    GetTransform().SetLocalScale({m_scale, m_scale, 1});
    if (GetFirstTarget()) {
        Follow();
        m_meshRenderer->GetMaterial().SetColor("_Color1", m_innerColor);
        m_meshRenderer->GetMaterial().SetColor("_Color2", m_outerColor);
    }
    DestroyWithDelay(3);
}

void GlowEffect::Follow()
{
    if (const SceneObject* target = GetFirstTarget())
        GetTransform().SetPosition(target->GetTransform().GetPosition() + Vector3(0, -10, -75));
}

void GeneralGlowEffect::OnStart()
{
    if (!targets.empty()) {
        m_meshRenderer->GetMaterial().SetColor("_Color1", m_innerColor);
        m_meshRenderer->GetMaterial().SetColor("_Color1_2", m_outerColor);
    }
    if (!IsLocalPlayer()) GetTransform().SetLocalEulerAngles({0, 0, 180}); // the other player sits above
    DestroyWithDelay(m_lifetime);
}

void GeneralGlowEffect::OnUpdate()
{
    m_time += Time::Delta();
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
