#pragma once

#include "platform/objects/Component.h"
#include "platform/objects/Math.h"

#include <vector>

class Renderer;

namespace ZelCenterTool {

struct ZelCenterTheme;

// Base of what the help centre's pages and bars are made of. An element applies the theme when it wakes.
class BaseElement : public Component {
public:
    virtual float GetHeight() const { return _height; }

protected:
    void OnWake() override;
    virtual void ApplyTheme(const ZelCenterTheme& theme);
    bool HasBackground() const { return !_background.empty(); }
    void SetBackgroundColor(Color color);
    // Multiplies the picture's colour by `color`: call this only once for each picture.
    static void Tint(Renderer& picture, Color color);

private:
    std::vector<Ref<Renderer>> _background; // one for each state of a button; may be empty
    float _height = 84;
    PUBLISH(BaseElement, Component, _background, _height)
};

} // namespace ZelCenterTool
