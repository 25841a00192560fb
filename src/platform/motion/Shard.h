#pragma once

#include "platform/objects/Component.h"
#include "platform/objects/Math.h"

// A loose piece that rests until it gets its first impulse, then flies on its own. It collides with nothing.
class Shard : public Component {
public:
    // Changes its velocity in the world by `impulse` / mass. Several impulses add up.
    void AddImpulse(Vector3 impulse);
    Vector3 GetVelocity() const { return m_velocity; }

protected:
    void OnUpdate() override;

private:
    float m_mass = 1;
    Vector3 m_gravity{0, -2000, 0}; // units a second, each second
    Vector3 m_spin{0, 0, 0};        // degrees a second about the piece's own axes, while it flies

    Vector3 m_velocity{0, 0, 0};
    bool m_isFlying = false;
    PUBLISH(Shard, Component, m_mass, m_gravity, m_spin)
};
