#include "ui/toolbox/EdgesForBackground.h"

#include "platform/drawing/Camera.h"
#include "platform/objects/SceneObject.h"

#include <cmath>

REGISTER_COMPONENT(EdgesForBackground)

void EdgesForBackground::Fit()
{
    const Vector2 visible = m_camera->GetExtents().Size();
    // `isSidePadding`: the decoration is at the sides, not above and below.
    GetObject().SetActive(isSidePadding ? std::nearbyint(visible.x) > static_cast<float>(m_targetWidth)
                                        : std::ceil(visible.y) > static_cast<float>(m_targetHeight));
}
