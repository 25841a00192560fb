#include "ui/toolbox/ScaleColliderToCamera.h"

#include "platform/drawing/Camera.h"
#include "platform/touch/BoxCollider.h"

REGISTER_COMPONENT(ScaleColliderToCamera)

void ScaleColliderToCamera::Fit()
{
    const Camera* camera = m_camera ? m_camera.Get() : Camera::Main();
    if (!camera || !m_collider) return;
    m_collider->SetSize({camera->GetExtents().Size() / camera->GetZoom(), 0});
}
