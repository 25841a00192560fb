/*
 * Goes through the tree under an object and slides each clickable item off.
 */
#include "ui/scrolling/EndClicks.h"

#include "platform/objects/SceneObject.h"
#include "platform/touch/ClickableItem.h"

void EndClicks(const SceneObject& content)
{
    for (ClickableItem* item : content.GetComponentsInChildren<ClickableItem>())
        item->SlideOff();
}
