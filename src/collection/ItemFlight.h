#pragma once

#include "platform/motion/Tween.h"
#include "platform/objects/Math.h"
#include "platform/objects/Ref.h"

#include <functional>

class SceneObject;

// Flies an item out of a list into a popup, and back. Meanwhile the item has no parent: the list's mask would cut it
// off.
class ItemFlight {
public:
    // `position`: where in the world the item will lie once the popup has stopped moving.
    Tween FlyTo(SceneObject& item, Vector3 position, float scale, float duration);
    // Does nothing if no item is away. `done` is called when the item is in its list again.
    void FlyBack(float duration, std::function<void()> done = {});
    // Puts the item back into its list at once, without a flight.
    void PutBack();
    bool IsAway() const { return m_isAway; }

private:
    Ref<SceneObject> m_item;
    // The place of the item in its list.
    Ref<SceneObject> m_parent;
    size_t m_siblingIndex = 0;
    Vector3 m_position{0, 0, 0};
    Vector3 m_scale{1, 1, 1};

    bool m_isAway = false;
};
