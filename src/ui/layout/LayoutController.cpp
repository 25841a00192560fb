/*
 * Compares the children by width times height, switched off or not; the first of equals wins, and
 * without children the size is zero.
 */
#include "ui/layout/LayoutController.h"

#include "platform/objects/SceneObject.h"
#include "ui/display/DisplayUtils.h"

REGISTER_COMPONENT(LayoutController)

Vector2 LayoutController::LargestChildSize() const
{
    Vector2 largest(0, 0);
    for (size_t i = 0; i < GetObject().GetChildCount(); ++i) {
        const Vector2 size(
            DisplayUtils::GetRendererBoundsOfSceneObjectAndAllChildren(GetObject().GetChild(i)).GetSize());
        if (size.x * size.y > largest.x * largest.y) largest = size;
    }
    return largest;
}
