#pragma once

#include "platform/objects/Component.h"

namespace ZelCenterTool {

// A piece of the help centre, as wide as the screen.
class BaseElement : public Component {
public:
    // From its upper edge to its lower one.
    virtual float GetHeight() const { return _height; }

private:
    float _height = 84;
    PUBLISH(BaseElement, Component, _height)
};

} // namespace ZelCenterTool
