/*
 * Flies a piece by its own velocity, gravity and spin, frame by frame, once an impulse has
 * released it.
 */
#include "platform/motion/Shard.h"

#include "platform/objects/Time.h"
#include "platform/objects/Transform.h"

REGISTER_COMPONENT(Shard)

void Shard::AddImpulse(Vector3 impulse)
{
    m_velocity += impulse / m_mass;
    m_isFlying = true;
}

void Shard::OnUpdate()
{
    if (!m_isFlying) return;
    const float seconds = Time::Delta();
    Transform& transform = GetTransform();
    // Exact for constant gravity at any frame length, as long as `m_velocity` is still that of the
    // frame's start.
    transform.SetPosition(transform.GetPosition() + m_velocity * seconds + 0.5f * m_gravity * seconds * seconds);
    transform.SetLocalRotation(transform.GetLocalRotation() * FromEulerAngles(m_spin * seconds));
    m_velocity += m_gravity * seconds;
}
