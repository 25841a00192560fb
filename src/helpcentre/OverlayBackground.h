#pragma once

#include "platform/objects/Component.h"

namespace ZelCenterTool {

// What lies behind a whole panel, in the theme's colour.
class OverlayBackground : public Component {
protected:
    void OnWake() override;

private:
    PUBLISH(OverlayBackground, Component)
};

} // namespace ZelCenterTool
