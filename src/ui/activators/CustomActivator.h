#pragma once

#include "platform/objects/Component.h"

#include <functional>
#include <optional>
#include <string>
#include <vector>

class BoxCollider;

using ActivatorCallback = std::function<void()>;

// Shows and hides its object with an authored animation and a sound, and switches the colliders below it. Callers use
// `SceneObjectExtensions::CustomActivate`, which also works for objects without an activator.
class CustomActivator : public Component {
public:
    // The callback comes when the animation has ended. It never comes when another show or hide takes over before, nor
    // while the object is inactive.
    virtual void Show(std::optional<float> delay, ActivatorCallback callback) = 0;
    virtual void Hide(ActivatorCallback callback) = 0;
    // Takes the pose in which a show ends, at once. After a hide the object is still as it vanished: small, or out of
    // its place.
    virtual void SnapToShown() {}
    // From the start of a show's animation to the start of a hide's.
    virtual bool IsActive() const { return m_active; }

protected:
    void OnEnable() override;
    void OnDisable() override { m_active = false; }

    // The callback of an earlier show or hide isn't called any more.
    void Begin(bool show, float delay);
    void PostSound() const;
    void SwitchColliders() const;
    // For those without an animation.
    void ShowAtOnce(const ActivatorCallback& callback);
    void EndShow(const ActivatorCallback& callback) const;
    // Also switches the object off, unless the callback has shown it again.
    void EndHide(const ActivatorCallback& callback) const;

    bool m_activateOnEnable = false;
    std::string m_activateAudioEvent;
    std::string m_hideAudioEvent;

    bool m_active = false;
    bool m_boolValue = false; // what the running show or hide leads to
    float m_delay = 0;
    std::vector<Ref<BoxCollider>> m_colliders; // those of the object's whole tree
    PUBLISH(CustomActivator, Component, m_activateOnEnable, m_activateAudioEvent, m_hideAudioEvent)
};
