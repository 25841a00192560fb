/*
 * Reads the colour from the settings once, on waking, and sets it on this object's renderer, which
 * must exist.
 */
#include "helpcentre/OverlayBackground.h"

#include "helpcentre/ZelCenterSettings.h"
#include "platform/drawing/Renderer.h"
#include "platform/objects/SceneObject.h"

REGISTER_COMPONENT(ZelCenterTool::OverlayBackground)

namespace ZelCenterTool {

void OverlayBackground::OnWake()
{
    GetComponent<Renderer>()->SetColor(ZelCenterSettings::Instance().theme.OverlayBackgroundColor);
}

} // namespace ZelCenterTool
