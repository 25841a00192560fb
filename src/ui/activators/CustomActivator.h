#pragma once

#include "platform/objects/Component.h"

#include <functional>
#include <optional>
#include <string>
#include <vector>

class BoxCollider;

using ActivatorCallback = std::function<void()>;

// Shows and hides its object with an authored animation and a sound. Callers use
// `SceneObjectExtensions::CustomActivate`, which also works for objects without an activator.
class CustomActivator : public Component {
public:
    // The callback is called when the animation has ended. It is never called if another show or hide begins before
    // that, or if the object is inactive.
    virtual void Show(std::optional<float> delay, ActivatorCallback callback) = 0;
    virtual void Hide(ActivatorCallback callback) = 0;
    // Brings the object at once to the position and size in which `Show` ends. `Hide` leaves it as it disappeared, such
    // as shrunk or moved aside.
    virtual void SnapToShown() {}
    // True from the start of the animation that shows the object to the start of the one that hides it.
    virtual bool IsActive() const { return m_active; }

protected:
    void OnEnable() override;
    void OnDisable() override { m_active = false; }

    // Cancels an earlier show or hide; its callback is never called.
    void Begin(bool show, float delay);
    void PostSound() const;
    void EnableCollidersOnlyIfShown() const; // disables them for a hide
    // Shows the object without an animation.
    void ShowAtOnce(const ActivatorCallback& callback);
    void EndShow(const ActivatorCallback& callback) const;
    // Also deactivates the object, unless the callback has shown it again.
    void EndHide(const ActivatorCallback& callback) const;

    bool m_activateOnEnable = false; // plays the show whenever the object becomes active
    std::string m_activateAudioEvent;
    std::string m_hideAudioEvent;

    bool m_active = false;
    bool m_boolValue = false; // true if the last call was a show, false if it was a hide
    float m_delay = 0;
    std::vector<Ref<BoxCollider>> m_colliders; // those of the object's whole tree
    PUBLISH(CustomActivator, Component, m_activateOnEnable, m_activateAudioEvent, m_hideAudioEvent)
};
