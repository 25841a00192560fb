/*
 * Routes showing and hiding through the object's activator, and switches the object directly if
 * there is none to use.
 */
#include "ui/activators/SceneObjectExtensions.h"

#include "platform/objects/SceneObject.h"

namespace SceneObjectExtensions {

void CustomActivate(SceneObject& object, bool active, std::optional<float> delay, ActivatorCallback callback)
{
    CustomActivator* activator = object.GetComponent<CustomActivator>();
    if (activator && activator->IsEnabled()) {
        if (active) {
            // Has to precede `Show`, which on an inactive object may only snap to the end pose and
            // drop the callback.
            object.SetActive(true);
            activator->Show(delay, std::move(callback));
        } else {
            activator->Hide(std::move(callback));
        }
        return;
    }
    object.SetActive(active);
    if (callback) callback();
}

bool IsActivated(const SceneObject& object)
{
    const CustomActivator* activator = object.GetComponent<CustomActivator>();
    // While a hide clip plays, the object itself is still active, but its activator already
    // answers false.
    return activator ? activator->IsActive() : object.IsActive();
}

} // namespace SceneObjectExtensions
