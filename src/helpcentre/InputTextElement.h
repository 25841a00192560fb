#pragma once

#include "helpcentre/BaseElement.h"

#include <string>

class TextInputTW;
enum class Anchor;

namespace ZelCenterTool {

// A field in which the player enters a text.
class InputTextElement : public BaseElement {
public:
    const std::string& GetText() const;
    void SetText(std::string_view text);
    TextInputTW& InputField() const { return *_inputField; }
    void SetAlignment(Anchor alignment);

protected:
    void ApplyTheme(const ZelCenterTheme& theme) override;

private:
    Ref<TextInputTW> _inputField;
    PUBLISH(InputTextElement, BaseElement, _inputField)
};

} // namespace ZelCenterTool
