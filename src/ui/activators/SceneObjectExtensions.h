#pragma once

#include "ui/activators/CustomActivator.h"

// Screen elements are shown and hidden only through these, since any of them may carry an activator.
namespace SceneObjectExtensions {

// Shows or hides the object through its activator. Without an enabled one, that and the callback happen at once.
void CustomActivate(SceneObject& object, bool active, std::optional<float> delay = {}, ActivatorCallback callback = {});
bool IsActivated(const SceneObject& object);

} // namespace SceneObjectExtensions
