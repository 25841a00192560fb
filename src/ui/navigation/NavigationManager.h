#pragma once

#include "platform/objects/Event.h"
#include "platform/objects/Singleton.h"
#include "ui/navigation/ViewController.h"

#include <functional>
#include <map>
#include <string_view>
#include <vector>

// The stack of screens and popups of a scene. A full view hides the one below it, a popup leaves it visible, and
// popping a view shows again what it had covered.
//
// One push or pop runs at a time. A push during another waits for its turn; a pop is dropped, so code that must pop
// calls `WhenIdle`.
class NavigationManager : public Singleton<NavigationManager> {
public:
    // Raised for every popup.
    Event<ViewController&> OnModalWillShow;
    Event<ViewController&> OnModalShown;
    Event<ViewController&> OnModalWillHide;
    Event<ViewController&> OnModalHidden;

    void Push(ViewController& view);
    void Push(ViewNames name);
    void Pop();
    // From anywhere in the stack. Nothing else moves, unless it was the full view below the popups on top: then what it
    // had covered is shown again.
    void Pop(ViewController& view);
    void PopToRoot();
    void PopToViewController(ViewController& target);
    void SetViewControllerAsRoot(ViewController& view);
    // Drops what lies between the bottom and the top, without hiding it.
    void ClearStackExceptRootAndCurrent();

    virtual ViewController* CurrentView() const;
    ViewController* GetRootViewController() const { return rootViewController.Get(); }
    ViewController* GetViewControllerFromName(ViewNames name) const;
    bool IsActiveView(const ViewController* view) const;
    bool HasViewControllerInStack(const ViewController& view) const;
    size_t StackSize() const { return viewControllerStack.size(); }
    // A push or pop has started, and no registered view has finished showing or hiding since.
    bool IsRunningViewAction() const { return isRunningAction; }
    // At once, or in the first frame in which no push or pop runs.
    RunningSequence WhenIdle(std::function<void()> function);
    // Whatever has come on top of it meanwhile stays.
    void PopWhenIdle(ViewController& view);
    // While the panel is active, it covers every view and handles the back key itself.
    static void LeaveBackKeyTo(SceneObject& panel);
    // True once the views that were authored visible are hidden, except for the root.
    bool IsInitialised() const { return m_initialised; }

    // The views to show again below a popped one, the highest first: down to the first full view that keeps history.
    // Removes the views without history that it passes, unless the popped one was a popup.
    std::vector<Ref<ViewController>> GetPreviousViews(bool currentIsModal);

protected:
    void OnWake() override;
    void OnStart() override;
    void OnUpdate() override;
    virtual void InvokePushOnViewController(ViewController& view) { view.Push(true); }
    virtual void InvokePopOnViewController(ViewController& view) { view.Pop(true); }

private:
    void Register(ViewController& view);
    Sequence HideAuthoredViews();
    void HandleBackKey();
    void WatchForDoubleBackPress();

    bool IsShownPopup(const ViewController& view) const;
    void HideTop();
    void PopAt(size_t place);
    // True when the top view was among them.
    bool ForgetDestroyedViews();
    std::vector<Ref<ViewController>> TakeHistory(size_t below, bool leavesPassed);
    void EndAction(ViewController& view, const Event<ViewController&>& modalEvent);
    void Remove(const ViewController& view);
    bool HasOnlyRoot(std::string_view warning) const;

    // Between these no queued push starts: views without an animation end in the middle of a push or pop.
    void BeginStep() { ++m_steps; }
    void EndStep();
    void PushNextInQueue();

    Ref<ViewController> rootViewController;
    std::vector<Ref<ViewController>> m_allViewControllers; // all of the scene; only these end a running action
    std::vector<Ref<ViewController>> viewControllerStack;  // bottom first
    std::vector<Ref<ViewController>> m_viewsToPushQueue;
    bool isRunningAction = false;
    Ref<ViewController> isRunningActionOnView;
    bool m_initialised = false;
    bool m_isTyping = false;
    RunningSequence m_backPressWatch; // for as long as the second of two quick presses of the back key may come
    std::map<ViewNames, Ref<ViewController>> m_allViews;
    int m_steps = 0; // that run now
    PUBLISH(NavigationManager, Singleton<NavigationManager>, rootViewController)
};
