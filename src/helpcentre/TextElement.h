#pragma once

#include "helpcentre/BaseElement.h"

#include <string>

class TextMesh;

namespace ZelCenterTool {

// A row of a page, with a text. Its origin is at its upper edge.
class TextElement : public BaseElement {
public:
    std::string GetText() const;
    virtual void SetText(const std::string& text);
    float GetTextHeight() const;

protected:
    void ApplyTheme(const ZelCenterTheme& theme) override;

    Ref<TextMesh> _textField;
    PUBLISH(TextElement, BaseElement, _textField)
};

} // namespace ZelCenterTool
