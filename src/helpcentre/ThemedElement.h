#pragma once

#include "platform/objects/Component.h"

#include <string>

namespace ZelCenterTool {

// Gives what is drawn here its colour, and a text its size, by their names in the theme:
//
//     {"type": "ThemedElement", "_color": "TitleForegroundColor", "_size": "TitleFontSize"}
class ThemedElement : public Component {
protected:
    void OnWake() override;

private:
    std::string _color;
    std::string _size;
    PUBLISH(ThemedElement, Component, _color, _size)
};

} // namespace ZelCenterTool
