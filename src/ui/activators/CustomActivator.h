#pragma once

#include "platform/objects/Component.h"

#include <functional>
#include <optional>

using ActivatorCallback = std::function<void()>;

// Shows and hides its object with an authored animation. Others call `SceneObjectExtensions::CustomActivate`, which
// also serves objects without one.
class CustomActivator : public Component {
public:
    // The callback comes when the animation has ended. It never comes when another show or hide takes over before, nor
    // while the object is inactive.
    virtual void Show(std::optional<float> delay, ActivatorCallback callback) = 0;
    virtual void Hide(ActivatorCallback callback) = 0;
    // From the start of a show's animation to the start of a hide's.
    virtual bool IsActive() const = 0;

protected:
    void OnDisable() override { m_active = false; }

    bool m_active = false;
    PUBLISH(CustomActivator, Component)
};
