/*
 * Keeps the pages in a list that works like a stack. A push hides the page in front, puts the new
 * one at the end, gives it its model and shows it. Going back hides the last page and shows the
 * one before it. Both set the back button after the list has changed, because the button depends
 * on which page is last.
 */
#include "helpcentre/NavigationController.h"

#include "helpcentre/HelpCenterWrapper.h"
#include "helpcentre/NavBarElement.h"
#include "helpcentre/ZelCenter.h"
#include "platform/touch/Touch.h"

#include <algorithm>

REGISTER_COMPONENT(ZelCenterTool::NavigationController)

namespace ZelCenterTool {

void NavigationController::OnUpdate()
{
    if (Touch::WasBackPressed()) Pop();
}

SceneObject& NavigationController::CreateView()
{
    SceneObject& view = SceneObject::Create("view", &GetObject());
    view.SetLayer(GetObject().GetLayer());
    return view;
}

void NavigationController::Push(ViewController& view, const HelpCenterViewModel& model)
{
    if (ViewController* current = CurrentView(); current && current != &view) current->Hide();
    // A page that was pushed before leaves its old place, so that it is in the list only once.
    std::erase(_views, &view);
    _views.emplace_back(view);
    if (!_rootView) _rootView = view;
    view.Model = model;
    UpdateNavBar();
    view.Show();
}

void NavigationController::Pop()
{
    ViewController* current = CurrentView();
    if (!current || _rootView == current) return ZelCenter::HelpCenter()->Close();
    // For example, the list "root, sections, article" becomes "article, root, sections", and the
    // sections are shown.
    current->Hide();
    // The last view is the one in front. The page that was left moves to the beginning, and is kept for later.
    std::ranges::rotate(_views, _views.end() - 1);
    UpdateNavBar();
    CurrentView()->Show();
}

void NavigationController::SetRootView(ViewController* view)
{
    _rootView = view;
    UpdateNavBar();
}

void NavigationController::ClearViewCache()
{
    for (const Ref<ViewController>& view : _views)
        view->GetObject().Destroy();
    _views.clear();
}

void NavigationController::UpdateNavBar()
{
    _rootView == CurrentView() ? _navBar->HideBackButton() : _navBar->ShowBackButton();
}

} // namespace ZelCenterTool
