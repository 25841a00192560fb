#pragma once

#include "helpcentre/TextElement.h"
#include "platform/objects/Event.h"

class ClickableItem;

namespace ZelCenterTool {

// A row that can be tapped.
class ButtonElement : public TextElement {
public:
    Event<>& OnClick() const;

private:
    Ref<ClickableItem> _button;
    PUBLISH(ButtonElement, TextElement, _button)
};

} // namespace ZelCenterTool
