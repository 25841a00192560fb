#include "ui/widgets/DraggableObject.h"

#include "platform/drawing/Camera.h"
#include "platform/touch/ClickableItem.h"

REGISTER_COMPONENT(DraggableObject)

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
    OnDragUpdate({point.x, point.y, 0});
}
