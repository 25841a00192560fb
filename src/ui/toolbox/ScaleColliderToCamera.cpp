#include "ui/toolbox/ScaleColliderToCamera.h"

#include "platform/drawing/Camera.h"
#include "platform/touch/BoxCollider.h"

REGISTER_COMPONENT(ScaleColliderToCamera)

void ScaleColliderToCamera::Fit()
{
    const Camera* camera = m_camera ? m_camera.Get() : Camera::Main();
    if (!camera || !m_collider) return;
    // While the camera is zoomed out, its zoom is below 1, and the area gets larger than the screen.
    m_collider->SetSize({camera->GetExtents().Size() / camera->GetZoom(), 0});
}
