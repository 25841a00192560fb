#pragma once

#include "helpcentre/BaseElement.h"

#include <string>

class ClickableItem;
class LayoutController;

namespace ZelCenterTool {

// Links to the developers' pages on the web, as far as there are any.
class SocialBarElement : public BaseElement {
protected:
    void OnWake() override;

private:
    void Offer(ClickableItem& button, std::string_view element, const std::string& address);

    Ref<ClickableItem> _twitterButton;
    Ref<ClickableItem> _facebookButton;
    Ref<ClickableItem> _websiteButton;
    PUBLISH(SocialBarElement, BaseElement, _twitterButton, _facebookButton, _websiteButton)
};

} // namespace ZelCenterTool
