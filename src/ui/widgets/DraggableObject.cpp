#include "ui/widgets/DraggableObject.h"

#include "platform/drawing/Camera.h"
#include "platform/touch/ClickableItem.h"

REGISTER_COMPONENT(DraggableObject)

namespace {

constexpr float TapRadius = 15;

} // namespace

void DraggableObject::OnWake()
{
    m_interactionCollider->OnDown.Add(this, &DraggableObject::Begin);
    m_interactionCollider->OnRelease.Add(this, &DraggableObject::Release);
}

void DraggableObject::SetDragEnabled(bool enabled)
{
    m_isDragEnabled = enabled;
    if (!enabled) End();
}

void DraggableObject::Begin()
{
    if (!m_isDragEnabled || m_isBeingDragged) return;
    m_isBeingDragged = true;
    m_hasMoved = false;
    m_touchedAt = Vector2(m_interactionCollider->GetTouchPoint());
    OnDragBegin();
}

// Reports where the finger was lifted: it may have moved since the last frame. After a tap there is nothing to report,
// and the click has been raised already.
void DraggableObject::Release()
{
    const auto finger = FollowFinger();
    if (finger && m_hasMoved) OnDragUpdate(*finger);
    End();
}

void DraggableObject::End()
{
    if (!m_isBeingDragged) return;
    m_isBeingDragged = false;
    OnDragEnd();
}

void DraggableObject::OnUpdate()
{
    if (const auto finger = FollowFinger()) OnDragUpdate(*finger);
}

std::optional<Vector3> DraggableObject::FollowFinger()
{
    const Camera* camera = Camera::Main();
    if (!m_isBeingDragged || !camera) return {};
    const Vector3 point = camera->ScreenToRay(m_interactionCollider->GetTouchPosition()).AtZ(0);
    m_hasMoved |= glm::distance(Vector2(point), m_touchedAt) > TapRadius;
    return Vector3(point.x, point.y, 0);
}
