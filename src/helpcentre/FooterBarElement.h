#pragma once

#include "platform/objects/Component.h"

class ClickableItem;
class LayoutController;

namespace ZelCenterTool {

// The ways to the makers of the game, as far as there are any.
class FooterBarElement : public Component {
public:
    // Whether anybody reads letters.
    static bool IsNeeded();

protected:
    void OnWake() override;

private:
    void OpenEmail();
    void Offer(ClickableItem& button, std::string_view element, const std::string& address);

    Ref<ClickableItem> _contactButton;
    Ref<ClickableItem> _twitterButton;
    Ref<ClickableItem> _facebookButton;
    Ref<ClickableItem> _websiteButton;
    Ref<LayoutController> _socialBar;
    PUBLISH(FooterBarElement, Component, _contactButton, _twitterButton, _facebookButton, _websiteButton, _socialBar)
};

} // namespace ZelCenterTool
