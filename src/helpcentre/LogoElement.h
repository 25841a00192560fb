#pragma once

#include "helpcentre/BaseElement.h"

class SceneObject;

namespace ZelCenterTool {

// Shows the logo, with all its parts in the theme's colour.
class LogoElement : public BaseElement {
protected:
    void ApplyTheme(const ZelCenterTheme& theme) override;

private:
    Ref<SceneObject> _logoImage;
    PUBLISH(LogoElement, BaseElement, _logoImage)
};

} // namespace ZelCenterTool
