#pragma once

#include "helpcentre/BaseElement.h"

class SceneObject;

namespace ZelCenterTool {

// Whose help centre it is.
class LogoElement : public BaseElement {
protected:
    void ApplyTheme(const ZelCenterTheme& theme) override;

private:
    Ref<SceneObject> _logoImage; // may consist of several
    PUBLISH(LogoElement, BaseElement, _logoImage)
};

} // namespace ZelCenterTool
