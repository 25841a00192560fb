/*
 * Stacks a page's elements downwards with equal gaps, and destroys them when the page is emptied.
 */
#include "helpcentre/ElementCollection.h"

#include "platform/objects/SceneObject.h"

namespace ZelCenterTool {

void ElementCollection::Clear()
{
    for (const Ref<BaseElement>& element : _list)
        if (element) element->GetObject().Destroy();
    _list.clear();
}

float ElementCollection::Place() const
{
    constexpr float gap = 12;
    // Elements of heights 50 and 30 land at -12 and -74, and the page's length is 116.
    float length = gap;
    for (const Ref<BaseElement>& element : _list) {
        element->GetTransform().SetLocalPosition({0, -length, 0});
        length += element->GetHeight() + gap;
    }
    return length;
}

} // namespace ZelCenterTool
