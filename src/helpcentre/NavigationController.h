#pragma once

#include "helpcentre/NavigationViewController.h"
#include "helpcentre/ViewController.h"

#include <vector>

namespace ZelCenterTool {

// Moves between the pages of the help centre. A page of each class is created only once, and then used again.
class NavigationController : public NavigationViewController {
public:
    template <class T>
    T& Push(const HelpCenterViewModel& model)
    {
        T* view = GetViewController<T>();
        if (!view) view = &CreateView().AddComponent<T>();
        Push(*view, model);
        return *view;
    }
    // Goes back to the previous page. On the root view, closes the help centre instead.
    void Pop();
    ViewController* CurrentView() const { return _views.empty() ? nullptr : _views.back().Get(); }
    template <class T>
    T* GetViewController() const
    {
        return GetObject().GetComponentInChildren<T>(IncludeInactive);
    }
    // The root view is the one that has no back button. With null, the next view that is pushed becomes the root view.
    void SetRootView(ViewController* view);
    // Destroys all pages.
    void ClearViewCache();

protected:
    void OnUpdate() override;

private:
    SceneObject& CreateView();
    void Push(ViewController& view, const HelpCenterViewModel& model);
    void UpdateNavBar();

    std::vector<Ref<ViewController>> _views; // all pages that exist; the last one is in front
    Ref<ViewController> _rootView;
    PUBLISH(NavigationController, NavigationViewController)
};

} // namespace ZelCenterTool
