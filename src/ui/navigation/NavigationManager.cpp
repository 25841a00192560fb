#include "ui/navigation/NavigationManager.h"

#include "platform/device/Device.h"
#include "platform/log/Debug.h"
#include "platform/objects/SceneObject.h"
#include "platform/objects/Time.h"
#include "platform/objects/WorldValue.h"
#include "platform/touch/ClickableItem.h"
#include "platform/touch/Keyboard.h"
#include "platform/touch/Touch.h"
#include "ui/scrolling/EndClicks.h"
#include "ui/shades/DimmerMenu.h"
#include "ui/shades/TutorialTiler.h"
#include "ui/tooltips/ToolTipBubble.h"

#include <algorithm>
#include <utility>

REGISTER_COMPONENT(NavigationManager)

namespace {

bool IsPopup(const Ref<ViewController>& view) { return view->isPopup; }

const WorldValue<std::vector<Ref<SceneObject>>> s_panelsWithBackKey; // they handle the key themselves
const WorldValue<bool> s_wasPanelOpen(false);                        // in the previous frame

// Called once a frame. A panel that was open in the previous frame still counts: this press may have closed it.
bool IsBackKeyLeftToPanel()
{
    const bool isPanelOpen =
        std::ranges::any_of(*s_panelsWithBackKey, [](const auto& panel) { return panel && panel->IsActive(); });
    return std::exchange(*s_wasPanelOpen, isPanelOpen) || isPanelOpen;
}

} // namespace

void NavigationManager::OnWake()
{
    Singleton::OnWake();
    ViewController& root = *rootViewController;
    root.GetObject().SetActive(true);
    for (ViewController* view : Scenes::FindComponents<ViewController>(IncludeInactive)) {
        m_allViewControllers.emplace_back(view);
        Register(*view);
    }
    root.shouldKeepInHistory = true;
    viewControllerStack = {&root};
    InvokePushOnViewController(root);
    // A popup that is closing gets no taps, and lets none through.
    Touch::OnPress().Add(this, [this](ClickableItem* item) {
        const ViewController* view = item ? item->GetComponentInParent<ViewController>() : nullptr;
        if (view && view->isPopup && !HasViewControllerInStack(*view)) EndClicks(view->GetObject());
    });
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

// Views are authored active, so that all of them wake in the first frame.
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
        // A view that already waits, is on top or is just being shown or hidden isn't pushed again.
        const bool isQueued = std::ranges::find(m_viewsToPushQueue, &view) != m_viewsToPushQueue.end();
        if (isQueued || CurrentView() == &view || isRunningActionOnView == &view) return;
        Debug::Log("Adds to quque -> will be pushed when modal is finished animating");
        m_viewsToPushQueue.push_back(view);
        return;
    }
    ForgetDestroyedViews();
    BeginStackChange(); // until `EndStackChange`, no waiting view is pushed
    isRunningAction = true;
    isRunningActionOnView = view;
    if (view.isPopup) {
        if (IsShownPopup(view)) TakeOffStack(view);
        OnModalWillShow(view);
    } else {
        HideTopViews();
    }
    InvokePushOnViewController(view);
    viewControllerStack.push_back(view);
    EndStackChange();
}

// True if the view is one of the popups on top, above the highest full view. Such a popup mustn't be on the stack
// twice: the first pop would hide it, and leave it on top, invisible.
bool NavigationManager::IsShownPopup(const ViewController& view) const
{
    for (size_t i = viewControllerStack.size(); i-- > 0 && viewControllerStack[i]->isPopup;)
        if (viewControllerStack[i] == &view) return true;
    return false;
}

// Hides the view on top and, if that is a popup, the view below it as well.
void NavigationManager::HideTopViews()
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
    if (ForgetDestroyedViews()) return; // the top view was destroyed, which is as good as popped
    if (WarnIfOnlyRoot("Tried to pop when stack only has one item. Doing nothing.") || isRunningAction) return;
    PopAt(viewControllerStack.size() - 1);
}

void NavigationManager::Pop(ViewController& view)
{
    ForgetDestroyedViews();
    if (WarnIfOnlyRoot("Tried to pop when stack only has one item. Doing nothing.") || isRunningAction) return;
    const auto found = std::find(viewControllerStack.rbegin(), viewControllerStack.rend(), &view);
    if (found != viewControllerStack.rend()) PopAt(viewControllerStack.rend() - found - 1);
}

bool NavigationManager::ForgetDestroyedViews()
{
    const bool isTopGone = !viewControllerStack.empty() && !viewControllerStack.back();
    std::erase(viewControllerStack, nullptr);
    return isTopGone;
}

void NavigationManager::PopAt(size_t index)
{
    BeginStackChange();
    isRunningAction = true;
    WatchForDoubleBackPress(); // a second press mustn't close the game
    const auto entry = viewControllerStack.begin() + static_cast<ptrdiff_t>(index);
    const Ref<ViewController> popped = *entry;
    const bool uncoversOthers = !popped->isPopup && std::all_of(entry + 1, viewControllerStack.end(), IsPopup);
    viewControllerStack.erase(entry);
    viewControllerStack.back()->WatchForDoubleClick(); // the second click isn't meant for the view that is now on top
    isRunningActionOnView = popped;
    const std::vector<Ref<ViewController>> previousViews =
        FindPreviousViews(index, uncoversOthers ? SkippedViews::TakeOffStack : SkippedViews::Keep);
    InvokePopOnViewController(*popped);
    if (popped->isPopup) OnModalWillHide(*popped);
    if (uncoversOthers)
        for (const Ref<ViewController>& view : previousViews)
            InvokePushOnViewController(*view);
    // `previousViews` ends with a full view, or with a popup if no full view with history is below.
    if (!previousViews.empty() && previousViews.back()->isPopup) OnModalWillShow(*previousViews.back());
    EndStackChange();
}

std::vector<Ref<ViewController>> NavigationManager::GetPreviousViews(bool currentIsModal)
{
    return FindPreviousViews(viewControllerStack.size(),
                             currentIsModal ? SkippedViews::Keep : SkippedViews::TakeOffStack);
}

// Views without history (`shouldKeepInHistory`) are skipped: they aren't shown again.
std::vector<Ref<ViewController>> NavigationManager::FindPreviousViews(size_t index, SkippedViews skipped)
{
    std::vector<Ref<ViewController>> previousViews;
    for (size_t i = index; i-- > 0;) {
        const Ref<ViewController> view = viewControllerStack[i];
        if (view->shouldKeepInHistory) {
            previousViews.push_back(view);
            if (!view->isPopup) break;
        } else if (skipped == SkippedViews::TakeOffStack) {
            viewControllerStack.erase(viewControllerStack.begin() + static_cast<ptrdiff_t>(i));
        }
    }
    return previousViews;
}

void NavigationManager::PopToRoot()
{
    ForgetDestroyedViews();
    if (WarnIfOnlyRoot("Tried to pop to root when stack only has one item. Doing nothing.")) return;
    BeginStackChange();
    const Ref<ViewController> top = viewControllerStack.back();
    viewControllerStack.pop_back();
    InvokePopOnViewController(*top);
    if (top->isPopup) OnModalWillHide(*top);
    for (const Ref<ViewController>& view : std::vector(viewControllerStack))
        view->Pop(/*animated=*/false);
    viewControllerStack = {rootViewController};
    InvokePushOnViewController(*rootViewController);
    EndStackChange();
}

void NavigationManager::PopToViewController(ViewController& target)
{
    ForgetDestroyedViews();
    if (!HasViewControllerInStack(target))
        return Debug::LogWarning("Target view not part of the view stack. Doing nothing.");
    if (IsActiveView(&target)) return Debug::LogWarning("Target view is already active. Doing nothing.");
    BeginStackChange();
    bool wasCovered = false; // by a full view, which has also hidden what is below the target
    while (viewControllerStack.back() != &target) {
        const Ref<ViewController> view = viewControllerStack.back();
        viewControllerStack.pop_back();
        InvokePopOnViewController(*view);
        if (view->isPopup) OnModalWillHide(*view);
        wasCovered |= !view->isPopup;
    }
    InvokePushOnViewController(target);
    if (target.isPopup && wasCovered)
        for (const Ref<ViewController>& view :
             FindPreviousViews(viewControllerStack.size() - 1, SkippedViews::TakeOffStack))
            InvokePushOnViewController(*view);
    EndStackChange();
}

void NavigationManager::SetViewControllerAsRoot(ViewController& view)
{
    const bool isNew = !HasViewControllerInStack(view);
    if (isNew && isRunningAction) {
        // `Push` would only queue the new root. The code below wouldn't find it on the stack, and would leave the old
        // views there.
        WhenIdle([this, root = Ref(view)] {
            if (root) SetViewControllerAsRoot(*root);
        });
        return;
    }
    rootViewController = view;
    if (isNew) Push(view);
    // Takes all views below the new root off the stack.
    const auto found = std::ranges::find(viewControllerStack, &view);
    if (found != viewControllerStack.end()) viewControllerStack.erase(viewControllerStack.begin(), found);
}

void NavigationManager::ClearStackExceptRootAndCurrent()
{
    if (viewControllerStack.size() > 2)
        viewControllerStack.erase(viewControllerStack.begin() + 1, viewControllerStack.end() - 1);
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

bool NavigationManager::WarnIfOnlyRoot(std::string_view warning) const
{
    if (viewControllerStack.size() > 1) return false;
    Debug::LogWarning(warning);
    return true;
}

// If the view is on the stack more than once, only its highest entry is removed.
void NavigationManager::TakeOffStack(const ViewController& view)
{
    const auto found = std::find(viewControllerStack.rbegin(), viewControllerStack.rend(), &view);
    if (found != viewControllerStack.rend()) viewControllerStack.erase(std::next(found).base());
}

// The first view that has finished showing or hiding ends the running push or pop, even if another view was pushed
// or popped.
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

void NavigationManager::PopWhenIdle(ViewController& view)
{
    WhenIdle([this, view = Ref(view)] {
        if (view && HasViewControllerInStack(*view)) Pop(*view);
    });
}

void NavigationManager::EndStackChange()
{
    --m_stackChanges;
    // `ViewController::Push` sets the frame rate, too, but isn't called for a view that only a popup has covered.
    if (const ViewController* top = CurrentView()) Time::SetTargetFrameRate(static_cast<int>(top->targetFramerate));
    PushNextInQueue();
}

void NavigationManager::PushNextInQueue()
{
    std::erase(m_viewsToPushQueue, nullptr); // destroyed
    if (m_stackChanges > 0 || isRunningAction || m_viewsToPushQueue.empty()) return;
    const Ref<ViewController> next = m_viewsToPushQueue.front();
    m_viewsToPushQueue.erase(m_viewsToPushQueue.begin());
    Push(*next);
}

void NavigationManager::OnUpdate()
{
    ForgetDestroyedViews();
    // A view that was destroyed or switched off during its animation never reports the end of it.
    if (isRunningAction && !(isRunningActionOnView && isRunningActionOnView->GetObject().IsActive())) {
        isRunningAction = false;
        PushNextInQueue();
    }
    const bool wasKeyboardOpen = std::exchange(m_isKeyboardOpen, Keyboard::IsOpen());
    if (wasKeyboardOpen && !m_isKeyboardOpen) WatchForDoubleBackPress(); // the back key may have closed it
    const bool isBackKeyLeftToPanel = IsBackKeyLeftToPanel();
    if (Touch::WasBackPressed() && !isBackKeyLeftToPanel && !viewControllerStack.empty()) HandleBackKey();
}

// A back key that is held while the window gets the focus is reported as pressed again. The player may have pressed it
// to close another window, and it mustn't close the game.
void NavigationManager::OnFocus(bool hasFocus)
{
    constexpr float LongestKeyDelay = 1; // seconds until a held key repeats

    if (!hasFocus) return;
    m_backPressWatch = StartSequence([]() -> Sequence {
        co_await NextFrame(); // the first frame may be long: it includes the time without focus
        co_await Seconds(LongestKeyDelay);
    });
}

void NavigationManager::LeaveBackKeyTo(SceneObject& panel) { s_panelsWithBackKey->emplace_back(panel); }

void NavigationManager::HandleBackKey()
{
    ViewController& top = *viewControllerStack.back();
    const bool isPage = viewControllerStack.size() == 1;
    DimmerMenu* hint = DimmerMenu::Instance(); // darkens a page except for what the player should look at
    if (isPage && hint && hint->HandleBackKey()) return WatchForDoubleBackPress();
    const bool hasToolTip = isPage && Scenes::FindComponent<ToolTipBubble>(); // closes itself at the back key
    if (hasToolTip || !isPage || top.HandlesBackButton()) {
        WatchForDoubleBackPress();
        if (!hasToolTip) top.OnBackButtonPressed();
        return;
    }
    if (m_backPressWatch.IsRunning()) return; // this press isn't meant to close the game
    if (Device::Current().GetPlatform() == "android")
        Device::Current().MoveToBackground();
    else if (!TutorialTiler::IsRunningTutorial()) // in the tutorial, the key may be meant for the guide's bubble
        World::Current().RequestQuit();
}

void NavigationManager::WatchForDoubleBackPress()
{
    constexpr float QuickPress = 0.5f; // seconds

    m_backPressWatch = CallLater(QuickPress, [] {}); // `HandleBackKey` asks whether this still runs
}
