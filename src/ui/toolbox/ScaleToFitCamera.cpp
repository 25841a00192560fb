/*
 * Sets the object's x and y scale to the size of the camera's view.
 */
#include "ui/toolbox/ScaleToFitCamera.h"

#include "platform/drawing/Camera.h"
#include "platform/objects/SceneObject.h"

#include <glm/common.hpp>

REGISTER_COMPONENT(ScaleToFitCamera)

void ScaleToFitCamera::Fit()
{
    if (!m_camera) m_camera = Camera::ForLayer(GetObject().GetLayer());
    if (!m_camera) return;
    // Rounding up leaves no gap at the edges: 640.2 becomes 641.
    const Vector2 size = glm::ceil(m_camera->GetExtents().Size());
    GetTransform().SetLocalScale({size, GetTransform().GetLocalScale().z});
}
