/*
 * Sets a sliced sprite to the size of the visible area plus a border, along one axis or both. The
 * sprite and the camera are looked up when first needed and then kept, so a later change of the
 * object's layer doesn't change the camera.
 */
#include "ui/fitting/screen/StretchToFillScreen.h"

#include "platform/drawing/Camera.h"
#include "platform/drawing/SlicedSprite.h"
#include "platform/objects/SceneObject.h"

#include <cmath>

REGISTER_COMPONENT(StretchToFillScreen)

void StretchToFillScreen::Fit()
{
    if (!m_slicedSprite) m_slicedSprite = GetComponent<SlicedSprite>();
    if (!m_camera) m_camera = Camera::ForLayer(GetObject().GetLayer());
    if (!m_slicedSprite || !m_camera) return;
    const Vector2 visible = m_camera->GetExtents().Size();
    const Vector2 current = m_slicedSprite->GetDimensions();
    switch (m_side) {
    case Side::Width:
        // A visible width of 800.3 is rounded up to 801, and a border of 4 makes it 805. The
        // border is the total for both edges, so a centred sprite gets half of it on each side.
        return m_slicedSprite->SetDimensions({std::ceil(visible.x) + m_extraBorder.x, current.y});
    case Side::Height:
        return m_slicedSprite->SetDimensions({current.x, std::ceil(visible.y) + m_extraBorder.y});
    case Side::Both:
        return m_slicedSprite->SetDimensions(visible + m_extraBorder);
    }
}
