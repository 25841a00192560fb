/*
 * Places an object relative to the edges of a camera's view. Waking, enabling, late updates and
 * both setters all lead to `MoveObject`, which writes a position only when the computed one has
 * changed.
 */
#include "platform/drawing/CameraAnchor.h"

#include "platform/drawing/Camera.h"
#include "platform/objects/SceneObject.h"

REGISTER_COMPONENT(CameraAnchor)

Camera* CameraAnchor::GetCamera() const
{
    // Looked up by layer only while no camera is set; the result is then reused.
    if (!m_camera) m_camera = Camera::ForLayer(GetObject().GetLayer());
    return m_camera.Get();
}

void CameraAnchor::SetAnchor(Anchor anchor)
{
    m_anchor = anchor;
    MoveObject();
}

void CameraAnchor::SetOffset(Vector2 offset)
{
    m_offset = offset;
    MoveObject();
}

void CameraAnchor::MoveObject()
{
    const Camera* camera = GetCamera();
    if (!camera) return;
    const Vector2 edge = AnchorDirection(m_anchor) * camera->GetExtents().Size() / 2.0f;
    const Vector2 position = Vector2(camera->GetTransform().GetPosition()) + edge + m_offset;
    // While the screen, the camera and the anchor stay the same, other code may move the object.
    if (position == m_lastPosition) return;
    m_lastPosition = position;
    // Only x and y follow the camera: the object keeps its z.
    GetTransform().SetPosition({position, GetTransform().GetPosition().z});
}
