#pragma once

#include "platform/objects/Component.h"
#include "platform/objects/Event.h"
#include "platform/objects/Math.h"

#include <optional>

class ClickableItem;

// Reports how a finger is dragged from an item over the plane z = 0. Subscribers move what should follow it.
class DraggableObject : public Component {
public:
    Event<> OnDragBegin;
    Event<Vector3> OnDragUpdate; // the finger's position: each frame, and when it is lifted
    Event<> OnDragEnd;

    // Dragging is disabled at first. Disabling it also ends a running drag.
    void SetDragEnabled(bool enabled);
    // True if the finger has moved farther than in a tap.
    bool HasMoved() const { return m_hasMoved; }
    bool IsDragEnabled() const { return m_isDragEnabled; }
    bool IsBeingDragged() const { return m_isBeingDragged; }

protected:
    void OnWake() override;
    void OnUpdate() override;

private:
    void Begin();
    void Release();
    void End();
    // Returns the finger's position, or nothing if there is no drag. Also updates `m_hasMoved`.
    std::optional<Vector3> FollowFinger();

    Ref<ClickableItem> m_interactionCollider;
    bool m_isBeingDragged = false;
    bool m_hasMoved = false;
    Vector2 m_touchedAt{0, 0};
    bool m_isDragEnabled = false;
    PUBLISH(DraggableObject, Component, m_interactionCollider, m_isDragEnabled)
};
