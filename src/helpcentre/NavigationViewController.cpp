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

void NavigationViewController::OnWake() { Screen::OnResized().Add(this, &NavigationViewController::FitList); }

void NavigationViewController::OnEnable()
{
    _footerBar->Refresh();
    FitList();
}

void NavigationViewController::ShowPreloader(PreloaderState state, const std::string& what)
{
    _preloaderElement->Show(state, what);
}

void NavigationViewController::ScrollToTop()
{
    _list->StopScrolling();
    _list->ScrollToTop();
}

void NavigationViewController::SetContentLength(float length)
{
    _contentLength = length;
    _list->SetContentLength(std::max(length, _list->GetVisibleAreaLength()));
    _list->SetScrollYPosition(GetTransform().GetLocalPosition().y); // not past the new end
}

void NavigationViewController::FitList()
{
    const Camera* camera = Camera::ForLayer(GetObject().GetLayer());
    if (!camera) return;
    const Rect view = camera->GetExtents();
    const float top = view.top - _navBar->GetHeight(), height = top - view.bottom - _footerBar->GetHeight();
    Transform& place = _list->GetTransform();
    place.SetPosition({place.GetPosition().x, top, place.GetPosition().z});
    auto* mask = _list->GetComponent<Mask>();
    mask->SetDimensions({mask->GetDimensions().x, height});
    auto* area = _list->GetComponent<BoxCollider>();
    area->SetSize({mask->GetDimensions().x, height, 0});
    area->SetCenter({0, -height / 2, 0});
    _list->SetVisibleAreaLength(height);
    SetContentLength(_contentLength);
}

} // namespace ZelCenterTool
