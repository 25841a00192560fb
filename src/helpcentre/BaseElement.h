#pragma once

#include "platform/objects/Component.h"

class Renderer;

namespace ZelCenterTool {

struct ZelCenterTheme;

// A piece of the help centre, as wide as the screen. It takes its looks from the theme as it wakes.
class BaseElement : public Component {
public:
    // From its upper edge to its lower one.
    virtual float GetHeight() const { return _height; }

protected:
    void OnWake() override;
    virtual void ApplyTheme(const ZelCenterTheme&) {}

    Ref<Renderer> _background;

private:
    float _height = 84;
    PUBLISH(BaseElement, Component, _background, _height)
};

} // namespace ZelCenterTool
