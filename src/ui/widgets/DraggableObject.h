#pragma once

#include "platform/objects/Component.h"
#include "platform/objects/Event.h"
#include "platform/objects/Math.h"

#include <optional>

class ClickableItem;

// Turns a press on an item into a drag over the plane z = 0. It moves nothing itself.
class DraggableObject : public Component {
public:
    Event<> OnDragBegin;
    Event<Vector3> OnDragUpdate; // where the finger is, each frame, and where it was lifted
    Event<> OnDragEnd;

    // Off at first. Switched off during a drag, it ends the drag.
    void SetDragEnabled(bool enabled);
    // Whether the finger has gone further than in a tap.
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
    // Nothing unless it is being dragged.
    std::optional<Vector3> FollowFinger();

    Ref<ClickableItem> m_interactionCollider;
    bool m_isBeingDragged = false;
    bool m_hasMoved = false;
    Vector2 m_touchedAt{0, 0};
    bool m_isDragEnabled = false;
    PUBLISH(DraggableObject, Component, m_interactionCollider, m_isDragEnabled)
};
