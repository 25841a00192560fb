#pragma once

#include "ui/activators/CustomActivator.h"

// For all that a screen shows and hides: any object may have an activator, which animates it.
namespace SceneObjectExtensions {

// Shows or hides the object through its activator. Without an enabled activator, the object changes and the callback is
// called at once.
void CustomActivate(SceneObject& object, bool active, std::optional<float> delay = {}, ActivatorCallback callback = {});
// True from the start of the object's show to the start of its hide. Without an activator: while the object is active.
bool IsActivated(const SceneObject& object);

} // namespace SceneObjectExtensions
