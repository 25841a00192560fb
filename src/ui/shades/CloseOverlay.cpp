/*
 * Stretches the object's collider over the screen, whatever the object's own position, and passes
 * clicks on it to the listeners of `OnDismiss`.
 */
#include "ui/shades/CloseOverlay.h"

#include "platform/objects/SceneObject.h"
#include "platform/touch/BoxCollider.h"
#include "platform/touch/ClickableItem.h"

REGISTER_COMPONENT(CloseOverlay)

void CloseOverlay::OnStart()
{
    BoxCollider& collider = *GetComponent<BoxCollider>();
    collider.SetSize({m_size, 0});
    // The middle of the screen, wherever the panel is.
    const Vector3 middle = GetTransform().InverseTransformPoint({0, 0, 0});
    // The depth stays that of this object.
    collider.SetCenter({middle.x, middle.y, 0});
    GetComponent<ClickableItem>()->OnClick.Add(this, &CloseOverlay::Click);
}
