#pragma once

#include "helpcentre/BaseElement.h"

#include <string>

class ClickableItem;
class LayoutController;

namespace ZelCenterTool {

// Buttons that open the developers' pages on the web. A button without a valid address is hidden.
class SocialBarElement : public BaseElement {
protected:
    void OnWake() override;

private:
    // `element` is the button's name in interaction events.
    void SetUpButton(ClickableItem& button, std::string_view element, const std::string& address);

    Ref<ClickableItem> _twitterButton;
    Ref<ClickableItem> _facebookButton;
    Ref<ClickableItem> _websiteButton;
    PUBLISH(SocialBarElement, BaseElement, _twitterButton, _facebookButton, _websiteButton)
};

} // namespace ZelCenterTool
