#include "ui/toolbox/ScaleBackgroundScript.h"

#include "platform/drawing/Camera.h"
#include "platform/objects/SceneObject.h"

#include <cmath>

REGISTER_COMPONENT(ScaleBackgroundScript)

void ScaleBackgroundScript::OnStart()
{
    m_authoredScale = GetTransform().GetLocalScale();
    ScreenFitter::OnStart();
}

void ScaleBackgroundScript::Fit()
{
    constexpr float MinWidth = 900;
    const Camera* camera = Camera::ForLayer(GetObject().GetLayer());
    if (!camera) return;
    // On narrow screens the camera is zoomed out, and shows more above and below.
    const bool isNarrow = std::ceil(camera->GetExtents().Width()) < MinWidth;
    GetTransform().SetLocalScale(isNarrow ? Vector3(1, 1 / camera->GetZoom(), 1) : m_authoredScale);
}
