#pragma once

#include "platform/objects/Component.h"
#include "platform/objects/Math.h"

#include <memory>

class Material;
class ParticleSystem;
class Renderer;

// A padlock that closes over its parent: two clamps slide in from the sides, the lock and its shackle meet between
// them, and the parent shakes. The padlock hangs upright, however its parent is rotated.
class Padlock : public Component {
protected:
    // Closes the padlock when it is first shown.
    void OnStart() override;
    void OnUpdate() override;

    // After the delay, dissolves the padlock and destroys it. `shakesParent` must be false if something else moves the
    // parent by then.
    void Unlock(float delay, bool shakesParent);

private:
    void HangUpright();
    void Dissolve(Renderer& part, float from, float to, float duration) const;
    Sequence AnimateClosing();
    Sequence AnimateOpening(float delay, bool shakesParent);
    void ShakeParent() const;

    Ref<Renderer> m_leftClamp, m_rightClamp, m_clampShackle, m_lock, m_lockShackle;
    Ref<Transform> m_lockNode; // the part that swings
    Ref<ParticleSystem> m_sparksSystem, m_dissolveSystem;
    std::shared_ptr<const Material> m_dissolveMaterial;
    float m_clampDistance = 200; // from which the clamps slide in
    PUBLISH(Padlock, Component, m_leftClamp, m_rightClamp, m_clampShackle, m_lock, m_lockShackle, m_lockNode,
            m_sparksSystem, m_dissolveSystem, m_dissolveMaterial, m_clampDistance)
};
