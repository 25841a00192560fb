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
// One push or pop runs at a time, until its animation ends. Meanwhile a further push waits, but a further pop is
// dropped: code that must pop calls `PopWhenIdle`.
class NavigationManager : public Singleton<NavigationManager> {
public:
    // Raised for each popup ("modal"), beside the view's own events.
    Event<ViewController&> OnModalWillShow;
    Event<ViewController&> OnModalShown;
    Event<ViewController&> OnModalWillHide;
    Event<ViewController&> OnModalHidden;

    void Push(ViewController& view);
    void Push(ViewNames name);
    void Pop();
    // Pops the view from anywhere in the stack. If it is the full view below the popups on top, the views that it had
    // covered are shown again; otherwise no other view changes.
    void Pop(ViewController& view);
    void PopToRoot();
    void PopToViewController(ViewController& target);
    // Makes the view the lowest of the stack, and pushes it first if it isn't there. Takes all views below off the
    // stack.
    void SetViewControllerAsRoot(ViewController& view);
    // Takes all views but the lowest and the top one off the stack, without hiding them.
    void ClearStackExceptRootAndCurrent();

    virtual ViewController* CurrentView() const; // the view on top
    ViewController* GetRootViewController() const { return rootViewController.Get(); }
    ViewController* GetViewControllerFromName(ViewNames name) const;
    bool IsActiveView(const ViewController* view) const; // true for the view on top
    bool HasViewControllerInStack(const ViewController& view) const;
    size_t StackSize() const { return viewControllerStack.size(); }
    // True from the start of a push or pop until any view of the scene has finished showing or hiding.
    bool IsRunningViewAction() const { return isRunningAction; }
    // Calls the function at once, or in the first frame in which no push or pop runs.
    RunningSequence WhenIdle(std::function<void()> function);
    // Pops the view as soon as no push or pop runs. Views that lie on top of it by then stay.
    void PopWhenIdle(ViewController& view);
    // For a panel that covers every view, and handles the back key itself: the views don't get the key while the panel
    // is active.
    static void LeaveBackKeyTo(SceneObject& panel);
    // True once all views but the root have been hidden: they are authored visible.
    bool IsInitialised() const { return m_initialised; }

    // Returns the views that become visible when the top view is popped, the highest first: all down to the next full
    // view, except those without history (`shouldKeepInHistory`). These are also taken off the stack, unless a popup is
    // popped (`currentIsModal`).
    std::vector<Ref<ViewController>> GetPreviousViews(bool currentIsModal);

protected:
    void OnWake() override;
    void OnStart() override;
    void OnUpdate() override;
    void OnFocus(bool hasFocus) override;
    // These show and hide a view, with its animation. They don't change the stack.
    virtual void InvokePushOnViewController(ViewController& view) { view.Push(/*animated=*/true); }
    virtual void InvokePopOnViewController(ViewController& view) { view.Pop(/*animated=*/true); }

private:
    void Register(ViewController& view);
    Sequence HideAuthoredViews();
    void HandleBackKey();
    void WatchForDoubleBackPress();

    bool IsShownPopup(const ViewController& view) const;
    void HideTopViews();
    void PopAt(size_t index);
    // Takes destroyed views off the stack. Returns true if the top view was one of them.
    bool ForgetDestroyedViews();
    enum class SkippedViews { Keep, TakeOffStack }; // what happens to views without history
    // Finds the views to show again when the one at `index` is gone, as `GetPreviousViews` does.
    std::vector<Ref<ViewController>> FindPreviousViews(size_t index, SkippedViews skipped);
    void EndAction(ViewController& view, const Event<ViewController&>& modalEvent);
    void TakeOffStack(const ViewController& view);
    bool WarnIfOnlyRoot(std::string_view warning) const;

    // Between these two calls, no waiting push starts. Otherwise a view without an animation would start it by
    // reporting its end while the stack is still being changed.
    void BeginStackChange() { ++m_stackChanges; }
    void EndStackChange();
    void PushNextInQueue();

    Ref<ViewController> rootViewController;
    std::vector<Ref<ViewController>> m_allViewControllers; // those that the scene had at its start
    std::vector<Ref<ViewController>> viewControllerStack;  // bottom first
    std::vector<Ref<ViewController>> m_viewsToPushQueue;
    bool isRunningAction = false;
    Ref<ViewController> isRunningActionOnView; // the view that the running push or pop is about
    bool m_initialised = false;
    bool m_isKeyboardOpen = false;
    RunningSequence m_backPressWatch; // runs while a press of the back key may not be meant to close the game
    std::map<ViewNames, Ref<ViewController>> m_allViews;
    int m_stackChanges = 0; // calls of `BeginStackChange` that `EndStackChange` hasn't followed yet
    PUBLISH(NavigationManager, Singleton<NavigationManager>, rootViewController)
};
