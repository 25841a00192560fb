#pragma once

#include "helpcentre/NavigationViewController.h"
#include "helpcentre/ViewController.h"

#include <vector>

namespace ZelCenterTool {

// Moves between the pages. Each class of page is created once, and kept for the next time.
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
    // Closes the panel on the root view.
    void Pop();
    ViewController* CurrentView() const { return _views.empty() ? nullptr : _views.back().Get(); }
    template <class T>
    T* GetViewController() const
    {
        return GetObject().GetComponentInChildren<T>(IncludeInactive);
    }
    // With null, the next one that is pushed becomes the root view.
    void SetRootView(ViewController* view);
    void ClearViewCache();

protected:
    void OnUpdate() override;

private:
    SceneObject& CreateView();
    void Push(ViewController& view, const HelpCenterViewModel& model);
    void UpdateNavBar();

    std::vector<Ref<ViewController>> _views; // the last one is in front
    Ref<ViewController> _rootView;
    PUBLISH(NavigationController, NavigationViewController)
};

} // namespace ZelCenterTool
