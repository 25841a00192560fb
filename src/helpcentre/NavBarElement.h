#pragma once

#include "helpcentre/BaseElement.h"

#include <vector>

class ClickableItem;
class Sprite;
class TextMesh;

namespace ZelCenterTool {

// The bar at the top of the help centre, with one button to go back a page, and one to close the help centre.
class NavBarElement : public BaseElement {
public:
    void ShowBackButton();
    void HideBackButton();

protected:
    void OnWake() override;
    void ApplyTheme(const ZelCenterTheme& theme) override;

private:
    Ref<TextMesh> _title;
    Ref<ClickableItem> _backButton;
    Ref<ClickableItem> _doneButton;
    std::vector<Ref<Sprite>> _icons; // the pictures of both buttons
    PUBLISH(NavBarElement, BaseElement, _title, _backButton, _doneButton, _icons)
};

} // namespace ZelCenterTool
