#pragma once

#include "platform/objects/Component.h"

namespace ZelCenterTool {

// Gives the background of a whole panel the theme's colour.
class OverlayBackground : public Component {
protected:
    void OnWake() override;

private:
    PUBLISH(OverlayBackground, Component)
};

} // namespace ZelCenterTool
