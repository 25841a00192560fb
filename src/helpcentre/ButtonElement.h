#pragma once

#include "helpcentre/TextElement.h"
#include "platform/objects/Event.h"

class ClickableItem;
class Sprite;

namespace ZelCenterTool {

// A row that can be tapped.
class ButtonElement : public TextElement {
public:
    Event<>& OnClick() const;

protected:
    void ApplyTheme(const ZelCenterTheme& theme) override;
    // Call this only once: it multiplies the icons' colours by `foreground`.
    void SetColors(Color foreground, Color background);

    Ref<Sprite> _buttonIcon; // before the text
    Ref<Sprite> _actionIcon; // after the text: shows what a tap does, such as an arrow

private:
    Ref<ClickableItem> _button;
    PUBLISH(ButtonElement, TextElement, _button, _buttonIcon, _actionIcon)
};

} // namespace ZelCenterTool
