/*
 * Colours the logo and its background from the theme.
 */
#include "helpcentre/LogoElement.h"

#include "helpcentre/ZelCenterSettings.h"
#include "platform/drawing/Renderer.h"
#include "platform/objects/SceneObject.h"

REGISTER_COMPONENT(ZelCenterTool::LogoElement)

namespace ZelCenterTool {

void LogoElement::ApplyTheme(const ZelCenterTheme& theme)
{
    SetBackgroundColor(theme.LogoBackgroundColor);
    // Inactive parts are included, so that one that is activated later has the right colour
    // already.
    for (Renderer* part : _logoImage->GetComponentsInChildren<Renderer>(IncludeInactive))
        Tint(*part, theme.LogoForegroundColor);
}

} // namespace ZelCenterTool
