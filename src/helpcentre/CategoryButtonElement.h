#pragma once

#include "helpcentre/ButtonElement.h"

class Sprite;

namespace ZelCenterTool {

// Leads to the next page.
class CategoryButtonElement : public ButtonElement {
public:
    // None if the name is empty: the text then begins at the edge.
    void SetIcon(std::string_view sprite);

private:
    Ref<Sprite> _buttonIcon;
    float _textWithoutIcon = -327;
    PUBLISH(CategoryButtonElement, ButtonElement, _buttonIcon, _textWithoutIcon)
};

} // namespace ZelCenterTool
