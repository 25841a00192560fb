#include "platform/drawing/CameraAnchor.h"

#include "platform/drawing/Camera.h"
#include "platform/objects/SceneObject.h"

REGISTER_COMPONENT(CameraAnchor)

Camera* CameraAnchor::GetCamera() const
{
    if (!m_camera) m_camera = Camera::ForLayer(GetObject().GetLayer());
    return m_camera.Get();
}

void CameraAnchor::SetAnchor(Anchor anchor)
{
    m_anchor = anchor;
    Place();
}

void CameraAnchor::SetOffset(Vector2 offset)
{
    m_offset = offset;
    Place();
}

void CameraAnchor::Place()
{
    const Camera* camera = GetCamera();
    if (!camera) return;
    const Vector2 edge = AnchorDirection(m_anchor) * camera->GetExtents().Size() / 2.0f;
    const Vector2 place = Vector2(camera->GetTransform().GetPosition()) + edge + m_offset;
    // Only when the screen or the anchor changes: in between, the object may be moved by others.
    if (place == m_place) return;
    m_place = place;
    GetTransform().SetPosition({place, GetTransform().GetPosition().z});
}
