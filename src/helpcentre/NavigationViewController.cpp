/*
 * Fits the scrolling list between the two bars, when the component is enabled and whenever the
 * screen is resized. The fit derives the list's position, mask and touch area from the camera's
 * extents, then applies the stored content length again, since its lower limit depends on the
 * visible height.
 */
#include "helpcentre/NavigationViewController.h"

#include "helpcentre/FooterBarElement.h"
#include "helpcentre/NavBarElement.h"
#include "platform/drawing/Camera.h"
#include "platform/drawing/Mask.h"
#include "platform/drawing/Screen.h"
#include "platform/objects/SceneObject.h"
#include "platform/touch/BoxCollider.h"
#include "ui/scrolling/ScrollRectWithBounce.h"

REGISTER_COMPONENT(ZelCenterTool::NavigationViewController)

namespace ZelCenterTool {

void NavigationViewController::OnWake() { Screen::OnResized().Add(this, &NavigationViewController::FitListToScreen); }

void NavigationViewController::OnEnable()
{
    // Comes first, because the fit reads the footer's height.
    _footerBar->Refresh();
    FitListToScreen();
}

void NavigationViewController::ShowPreloader(PreloaderState state, const std::string& pageTitle)
{
    _preloaderElement->Show(state, pageTitle);
}

void NavigationViewController::ScrollToTop()
{
    _list->StopScrolling();
    _list->ScrollToTop();
}

void NavigationViewController::SetContentLength(float length)
{
    // Stores the length as given, without the limit below, so that a later resize can apply a new
    // limit.
    _contentLength = length;
    _list->SetContentLength(std::max(length, _list->GetVisibleAreaLength()));
    // The list scrolls by moving this object. Setting its position again moves it back if it lies past the new end.
    _list->SetScrollYPosition(GetTransform().GetLocalPosition().y);
}

void NavigationViewController::FitListToScreen()
{
    const Camera* camera = Camera::ForLayer(GetObject().GetLayer());
    if (!camera) return;
    const Rect view = camera->GetExtents();
    // With a view from 10 down to -10, a top bar of 2 and a footer of 1, `top` is 8 and `height`
    // is 17.
    const float top = view.top - _navBar->GetHeight(), height = top - view.bottom - _footerBar->GetHeight();
    Transform& list = _list->GetTransform();
    list.SetPosition({list.GetPosition().x, top, list.GetPosition().z});
    auto* mask = _list->GetComponent<Mask>();
    mask->SetDimensions({mask->GetDimensions().x, height});
    auto* touchArea = _list->GetComponent<BoxCollider>();
    touchArea->SetSize({mask->GetDimensions().x, height, 0});
    // The list's position is its upper edge, so the centre lies half the height below it.
    touchArea->SetCenter({0, -height / 2, 0});
    _list->SetVisibleAreaLength(height);
    SetContentLength(_contentLength);
}

} // namespace ZelCenterTool
