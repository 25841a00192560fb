#pragma once

#include "helpcentre/BaseElement.h"

class SceneObject;

namespace ZelCenterTool {

// Shows the logo.
class LogoElement : public BaseElement {
protected:
    void ApplyTheme(const ZelCenterTheme& theme) override;

private:
    Ref<SceneObject> _logoImage; // may have several parts
    PUBLISH(LogoElement, BaseElement, _logoImage)
};

} // namespace ZelCenterTool
