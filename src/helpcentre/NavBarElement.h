#pragma once

#include "helpcentre/BaseElement.h"

class ClickableItem;

namespace ZelCenterTool {

// The head of the help centre, with the ways back and out.
class NavBarElement : public BaseElement {
public:
    void ShowBackButton();
    void HideBackButton();

protected:
    void OnWake() override;

private:
    Ref<ClickableItem> _backButton;
    Ref<ClickableItem> _doneButton;
    PUBLISH(NavBarElement, BaseElement, _backButton, _doneButton)
};

} // namespace ZelCenterTool
