#pragma once

#include "platform/motion/Tween.h"
#include "platform/objects/Math.h"
#include "platform/objects/Ref.h"

#include <functional>

class SceneObject;

// Lends an object of a list to a popup. On its way it stands outside the list's tree, or the list's mask would cut it
// off.
class ItemFlight {
public:
    // `place` in the world; the popup itself is still on its way there.
    Tween Take(SceneObject& item, Vector3 place, float scale, float duration);
    // `done` is called when it is in its list again.
    void Return(float duration, std::function<void()> done = {});
    // At once, from wherever it is.
    void PutBack();
    bool IsAway() const { return m_isAway; }

private:
    Ref<SceneObject> m_item;
    Ref<SceneObject> m_parent; // in the list
    size_t m_siblingIndex = 0;
    Vector3 m_position{0, 0, 0};
    Vector3 m_scale{1, 1, 1};
    bool m_isAway = false;
};
