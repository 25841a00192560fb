#include "helpcentre/ViewController.h"

#include "helpcentre/HelpCenterWrapper.h"
#include "helpcentre/NavigationController.h"
#include "helpcentre/ZelCenter.h"

REGISTER_COMPONENT(ZelCenterTool::ViewController)

namespace ZelCenterTool {

// The help centre must exist by now, as its pointer is used unchecked.
void ViewController::OnWake() { _factory = ZelCenter::HelpCenter()->Elements(); }

NavigationController& ViewController::Navigation() { return ZelCenter::HelpCenter()->Navigation(); }

void ViewController::Show()
{
    // A model named "Help Center" is reported as "view_help_center".
    ZelCenter::TriggerEvent("View_" + Model.Name);
    // Must come before `PlaceElements`, which reports the length only for an active page.
    GetObject().SetActive(true);
    Navigation().ScrollToTop();
    PlaceElements();
}

void ViewController::Hide()
{
    // Must come before the deactivation, because `ShowPreloader` ignores an inactive page.
    ShowPreloader(PreloaderState::Hidden);
    GetObject().SetActive(false);
}

void ViewController::PlaceElements()
{
    const float length = _collection.Place();
    if (GetObject().IsActiveSelf()) Navigation().SetContentLength(length);
}

void ViewController::ShowPreloader(PreloaderState state)
{
    if (GetObject().IsActiveSelf()) Navigation().ShowPreloader(state, GetTitle());
}

} // namespace ZelCenterTool
