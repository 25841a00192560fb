#pragma once

#include "ui/activators/CustomActivator.h"

// Screen elements are shown and hidden only through these, since any of them may carry an activator.
namespace SceneObjectExtensions {

// Animated by the object's activator; at once, the callback included, without an enabled one.
void CustomActivate(SceneObject& object, bool active, std::optional<float> delay = {}, ActivatorCallback callback = {});
bool IsActivated(const SceneObject& object);

} // namespace SceneObjectExtensions
