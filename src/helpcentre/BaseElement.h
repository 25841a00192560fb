#pragma once

#include "platform/objects/Component.h"
#include "platform/objects/Math.h"

#include <vector>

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
    virtual void ApplyTheme(const ZelCenterTheme& theme);
    bool HasBackground() const { return !_background.empty(); }
    void SetBackgroundColor(Color color);
    // Multiplies the colour that the picture is authored with.
    static void Tint(Renderer& picture, Color color);

private:
    std::vector<Ref<Renderer>> _background; // in each of its states; may be none
    float _height = 84;
    PUBLISH(BaseElement, Component, _background, _height)
};

} // namespace ZelCenterTool
