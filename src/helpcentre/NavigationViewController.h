#pragma once

#include "helpcentre/PreloaderElement.h"

class ScrollRectWithBounce;

namespace ZelCenterTool {

class FooterBarElement;
class NavBarElement;

// What surrounds the pages: the bars at the top and the bottom, and between them the list that scrolls the page.
class NavigationViewController : public Component {
public:
    void ShowPreloader(PreloaderState state, const std::string& pageTitle);
    void ScrollToTop();
    // Sets the length of the page in front.
    void SetContentLength(float length);

protected:
    void OnWake() override;
    void OnEnable() override;

    Ref<NavBarElement> _navBar;

private:
    void FitListToScreen();

    Ref<FooterBarElement> _footerBar;
    Ref<PreloaderElement> _preloaderElement;
    Ref<ScrollRectWithBounce> _list;
    float _contentLength = 0;
    PUBLISH(NavigationViewController, Component, _navBar, _footerBar, _preloaderElement, _list)
};

} // namespace ZelCenterTool
