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
    m_interactionCollider->OnRelease.Add(this, &DraggableObject::End);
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

void DraggableObject::End()
{
    if (!m_isBeingDragged) return;
    m_isBeingDragged = false;
    OnDragEnd();
}

void DraggableObject::OnUpdate()
{
    const Camera* camera = Camera::Main();
    if (!m_isBeingDragged || !camera) return;
    const Vector3 point = camera->ScreenToRay(m_interactionCollider->GetTouchPosition()).AtZ(0);
    m_hasMoved |= glm::distance(Vector2(point), m_touchedAt) > TapRadius;
    OnDragUpdate({point.x, point.y, 0});
}
