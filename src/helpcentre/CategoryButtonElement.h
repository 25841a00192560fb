#pragma once

#include "helpcentre/TextElement.h"
#include "platform/objects/Event.h"

class ClickableItem;
class Sprite;

namespace ZelCenterTool {

// A row that leads to the next page.
class CategoryButtonElement : public TextElement {
public:
    Event<>& OnClick() const;
    // None if the name is empty: the text then begins at the edge.
    void SetIcon(std::string_view sprite);

private:
    Ref<ClickableItem> _button;
    Ref<Sprite> _buttonIcon;
    Ref<TextMesh> _text;
    float _textWithoutIcon = -327;
    PUBLISH(CategoryButtonElement, TextElement, _button, _buttonIcon, _text, _textWithoutIcon)
};

} // namespace ZelCenterTool
