#pragma once

#include "helpcentre/ButtonElement.h"

namespace ZelCenterTool {

// A button that opens the page of a topic or a section.
class CategoryButtonElement : public ButtonElement {
public:
    // Hides the icon if the name is empty: the text then begins at the left edge.
    void SetIcon(std::string_view sprite);

protected:
    void ApplyTheme(const ZelCenterTheme& theme) override;

private:
    float _textWithoutIcon = -327; // the text's x if there is no icon
    PUBLISH(CategoryButtonElement, ButtonElement, _textWithoutIcon)
};

} // namespace ZelCenterTool
