#pragma once

#include "platform/objects/Component.h"

#include <string>

class TextMesh;

namespace ZelCenterTool {

// A row of the help centre: a title, or the base of what can be tapped. Its origin is its upper edge.
class TextElement : public Component {
public:
    std::string GetText() const;
    void SetText(const std::string& text);
    virtual float GetHeight() const { return _height; }

private:
    Ref<TextMesh> _textField;
    float _height = 84;
    PUBLISH(TextElement, Component, _textField, _height)
};

} // namespace ZelCenterTool
