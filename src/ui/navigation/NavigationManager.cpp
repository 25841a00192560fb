#include "ui/navigation/NavigationManager.h"

#include "helpcentre/ZelCenter.h"
#include "platform/device/Device.h"
#include "platform/log/Debug.h"
#include "platform/touch/Touch.h"

#include <algorithm>

void NavigationManager::OnWake()
{
    Singleton::OnWake();
    ViewController& root = *rootViewController;
    root.GetObject().SetActive(true);
    for (const Ref<ViewController>& view : m_allViewControllers)
        Register(*view);
    root.shouldKeepInHistory = true;
    InvokePushOnViewController(root);
    viewControllerStack = {&root};
}

void NavigationManager::Register(ViewController& view)
{
    view.OnHidden.Add(this, [this, &view] { EndAction(view, OnModalHidden); });
    view.OnShown.Add(this, [this, &view] { EndAction(view, OnModalShown); });
    if (view.m_viewName != ViewNames::Unknown && !m_allViews.emplace(view.m_viewName, &view).second)
        Debug::LogWarning("Already added view " + EnumeratorName(view.m_viewName));
}

void NavigationManager::OnStart()
{
    Singleton::OnStart();
    StartSequence(HideAuthoredViews());
}

Sequence NavigationManager::HideAuthoredViews()
{
    co_await EndOfFrame();
    for (const Ref<ViewController>& view : m_allViewControllers)
        if (view && !HasViewControllerInStack(*view)) view->GetObject().SetActive(false);
    m_initialised = true;
}

void NavigationManager::Push(ViewController& view)
{
    if (isRunningAction) {
        Debug::Log(">>>>>>>>>>>>>>> PUSH FAILED is running action already");
        const bool isQueued = std::ranges::find(m_viewsToPushQueue, &view) != m_viewsToPushQueue.end();
        if (isQueued || CurrentView() == &view || isRunningActionOnView == &view) return;
        Debug::Log("Adds to quque -> will be pushed when modal is finished animating");
        m_viewsToPushQueue.push_back(view);
        return;
    }
    BeginStep();
    isRunningAction = true;
    isRunningActionOnView = view;
    if (view.isPopup) {
        if (IsShownPopup(view)) Remove(view);
        OnModalWillShow(view);
    } else {
        HideTop();
    }
    InvokePushOnViewController(view);
    viewControllerStack.push_back(view);
    EndStep();
}

// Whether it is one of the popups on top. Pushed again it gives up its place there: twice on the stack, it would be
// hidden by the first pop and leave an invisible popup on top.
bool NavigationManager::IsShownPopup(const ViewController& view) const
{
    for (size_t i = viewControllerStack.size(); i-- > 0 && viewControllerStack[i]->isPopup;)
        if (viewControllerStack[i] == &view) return true;
    return false;
}

// With the one full view that a popup leaves visible.
void NavigationManager::HideTop()
{
    if (viewControllerStack.empty()) return;
    const Ref<ViewController> top = viewControllerStack.back();
    if (top->isPopup && viewControllerStack.size() > 1)
        InvokePopOnViewController(*viewControllerStack[viewControllerStack.size() - 2]);
    InvokePopOnViewController(*top);
}

void NavigationManager::Push(ViewNames name)
{
    if (ViewController* view = GetViewControllerFromName(name)) Push(*view);
}

void NavigationManager::Pop()
{
    if (HasOnlyRoot("Tried to pop when stack only has one item. Doing nothing.") || isRunningAction) return;
    BeginStep();
    isRunningAction = true;
    const Ref<ViewController> popped = viewControllerStack.back();
    viewControllerStack.pop_back();
    isRunningActionOnView = popped;
    const std::vector<Ref<ViewController>> history = GetPreviousViews(popped->isPopup);
    InvokePopOnViewController(*popped);
    if (popped->isPopup)
        OnModalWillHide(*popped);
    else
        for (const Ref<ViewController>& view : history)
            InvokePushOnViewController(*view);
    if (!history.empty() && history.back()->isPopup) OnModalWillShow(*history.back());
    EndStep();
}

std::vector<Ref<ViewController>> NavigationManager::GetPreviousViews(bool currentIsModal)
{
    std::vector<Ref<ViewController>> history;
    std::vector<Ref<ViewController>> passed;
    for (size_t i = viewControllerStack.size(); i-- > 0;) {
        const Ref<ViewController>& view = viewControllerStack[i];
        if (view->shouldKeepInHistory) {
            history.push_back(view);
            if (!view->isPopup) break;
        } else if (!currentIsModal) {
            passed.push_back(view);
        }
    }
    for (const Ref<ViewController>& view : passed)
        Remove(*view);
    return history;
}

void NavigationManager::Pop(ViewController& view)
{
    if (viewControllerStack.size() > 1 && IsActiveView(&view)) return Pop();
    if (HasOnlyRoot("Tried to pop when stack only has one item. Doing nothing.") || isRunningAction) return;
    if (!HasViewControllerInStack(view)) return;
    BeginStep();
    isRunningAction = true;
    Remove(view);
    isRunningActionOnView = view;
    InvokePopOnViewController(view);
    if (view.isPopup) OnModalWillHide(view);
    EndStep();
}

void NavigationManager::PopToRoot()
{
    if (HasOnlyRoot("Tried to pop to root when stack only has one item. Doing nothing.")) return;
    BeginStep();
    const Ref<ViewController> top = viewControllerStack.back();
    viewControllerStack.pop_back();
    InvokePopOnViewController(*top);
    if (top->isPopup) OnModalWillHide(*top);
    for (const Ref<ViewController>& view : std::vector(viewControllerStack))
        view->Pop(false);
    viewControllerStack = {rootViewController};
    InvokePushOnViewController(*rootViewController);
    EndStep();
}

void NavigationManager::PopToViewController(ViewController& target)
{
    if (!HasViewControllerInStack(target))
        return Debug::LogWarning("Target view not part of the view stack. Doing nothing.");
    if (IsActiveView(&target)) return Debug::LogWarning("Target view is already active. Doing nothing.");
    BeginStep();
    while (viewControllerStack.back() != &target) {
        const Ref<ViewController> view = viewControllerStack.back();
        viewControllerStack.pop_back();
        InvokePopOnViewController(*view);
        if (view->isPopup) OnModalWillHide(*view);
    }
    InvokePushOnViewController(target);
    EndStep();
}

void NavigationManager::SetViewControllerAsRoot(ViewController& view)
{
    rootViewController = view;
    if (viewControllerStack.empty()) {
        InvokePushOnViewController(view);
        viewControllerStack.push_back(view);
        return;
    }
    const auto found = std::ranges::find(viewControllerStack, &view);
    const auto below = found - viewControllerStack.begin();
    if (found == viewControllerStack.end()) Push(view);
    viewControllerStack.erase(viewControllerStack.begin(), viewControllerStack.begin() + below);
}

void NavigationManager::ClearStackExceptRootAndCurrent()
{
    viewControllerStack = {viewControllerStack.front(), viewControllerStack.back()};
}

ViewController* NavigationManager::CurrentView() const
{
    return viewControllerStack.empty() ? rootViewController.Get() : viewControllerStack.back().Get();
}

ViewController* NavigationManager::GetViewControllerFromName(ViewNames name) const
{
    const auto found = m_allViews.find(name);
    if (found != m_allViews.end()) return found->second.Get();
    Debug::LogWarning("Could not find the view");
    return nullptr;
}

bool NavigationManager::IsActiveView(const ViewController* view) const
{
    return view && !viewControllerStack.empty() && viewControllerStack.back() == view;
}

bool NavigationManager::HasViewControllerInStack(const ViewController& view) const
{
    return std::find(viewControllerStack.begin(), viewControllerStack.end(), &view) != viewControllerStack.end();
}

bool NavigationManager::HasOnlyRoot(std::string_view warning) const
{
    if (viewControllerStack.size() > 1) return false;
    Debug::LogWarning(warning);
    return true;
}

// The highest, if it is there more than once.
void NavigationManager::Remove(const ViewController& view)
{
    const auto found = std::find(viewControllerStack.rbegin(), viewControllerStack.rend(), &view);
    if (found != viewControllerStack.rend()) viewControllerStack.erase(std::next(found).base());
}

// The first view that ends showing or hiding ends the push or pop, whichever view that was about.
void NavigationManager::EndAction(ViewController& view, const Event<ViewController&>& modalEvent)
{
    isRunningAction = false;
    if (view.isPopup) modalEvent(view);
    PushNextInQueue();
}

RunningSequence NavigationManager::WhenIdle(std::function<void()> function)
{
    return StartSequence([this, function = std::move(function)]() -> Sequence {
        if (isRunningAction) co_await Until([this] { return !isRunningAction; });
        function();
    });
}

void NavigationManager::EndStep()
{
    --m_steps;
    PushNextInQueue();
}

void NavigationManager::PushNextInQueue()
{
    if (m_steps > 0 || isRunningAction || m_viewsToPushQueue.empty()) return;
    const Ref<ViewController> next = m_viewsToPushQueue.front();
    m_viewsToPushQueue.erase(m_viewsToPushQueue.begin());
    if (next) Push(*next);
}

void NavigationManager::OnUpdate()
{
    if (Touch::WasBackPressed() && !ZelCenterTool::ZelCenter::IsOpen() && !viewControllerStack.empty()) HandleBackKey();
}

void NavigationManager::HandleBackKey()
{
    ViewController& top = *viewControllerStack.back();
    if (viewControllerStack.size() > 1 || top.HandlesBackButton())
        top.OnBackButtonPressed();
    else if (Device::Current().GetPlatform() == "android")
        Device::Current().MoveToBackground();
    else
        World::Current().RequestQuit();
}
