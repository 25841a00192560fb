/*
 * Copies the size of a camera's visible area to a sliced sprite, and does nothing if either is
 * missing.
 */
#include "ui/fitting/screen/ScaleToFitWidth.h"

#include "platform/drawing/Camera.h"
#include "platform/drawing/SlicedSprite.h"
#include "platform/objects/SceneObject.h"

REGISTER_COMPONENT(ScaleToFitWidth)

void ScaleToFitWidth::Fit()
{
    const Camera* camera = m_camera ? m_camera.Get() : Camera::Main();
    SlicedSprite* sprite = GetComponent<SlicedSprite>();
    if (!camera || !sprite) return;
    const Vector2 visible = camera->GetExtents().Size();
    // For a visible area of 800 by 600 and a sprite 50 high, this gives 800 by 600, or 800 by 50
    // without `m_scaleHeight`.
    sprite->SetDimensions({visible.x, m_scaleHeight ? visible.y : sprite->GetDimensions().y});
}
