#pragma once

#include "helpcentre/ButtonElement.h"

namespace ZelCenterTool {

// Leads to the next page.
class CategoryButtonElement : public ButtonElement {
public:
    // None if the name is empty: the text then begins at the edge.
    void SetIcon(std::string_view sprite);

protected:
    void ApplyTheme(const ZelCenterTheme& theme) override;

private:
    float _textWithoutIcon = -327;
    PUBLISH(CategoryButtonElement, ButtonElement, _textWithoutIcon)
};

} // namespace ZelCenterTool
