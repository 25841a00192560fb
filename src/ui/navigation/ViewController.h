#pragma once

#include "platform/json/Record.h"
#include "platform/objects/Component.h"
#include "platform/objects/Event.h"

// Names under which views can be pushed from anywhere.
enum class ViewNames {
    Unknown = 0,
    TournamentPrizeLadder = 1,
    TournamentClaimReward = 2,
    OutOfCurrencyPopup = 100,
};
ENUMERATORS(ViewNames, Unknown, TournamentPrizeLadder, TournamentClaimReward, OutOfCurrencyPopup)

// Makes its object a screen or a popup, which `NavigationManager` can show. The screen's own component subscribes to
// the events.
//
//     {"type": "ViewController", "isPopup": true, "m_shadeDismissal": false, "targetFramerate": "High"}
class ViewController : public Component {
public:
    enum class ViewFramerate { Low = 15, Medium = 30, High = 60 }; // frames per second

    Event<> OnWillShow;
    Event<> OnShown; // after the animation
    Event<> OnWillHide;
    Event<> OnHidden; // after the animation
    Event<> OnBackPressed;

    ViewNames m_viewName = ViewNames::Unknown;
    bool isPopup = false; // the views below stay visible
    // Stays on the stack while it is covered, and is shown again.
    bool shouldKeepInHistory = true;
    bool closeWithAndroidBackButton = true; // also with Escape on a keyboard
    bool useModalShade = true;              // dims the views behind this popup
    bool m_shadeDismissal = true;           // a tap on the shade closes this popup
    bool m_showTopBar = false;              // lifts the top bar above the shade
    ViewFramerate targetFramerate = ViewFramerate::Medium;

    // Called by the navigation; screens call `NavigationManager::Push` and `Pop`.
    virtual void Push(bool animated);
    virtual void Pop(bool animated);
    // Starts the time for `IsDoubleClickPending`. Also called when a view that covered this one has been popped.
    void WatchForDoubleClick();
    virtual void OnBackButtonPressed();
    bool HandlesBackButton() const { return OnBackPressed.HasSubscribers(); }
    // True for a moment after the view was opened or uncovered: a click may be the second of a double click that was
    // meant for another view. Buttons that cost something ignore clicks until then.
    bool IsDoubleClickPending() const { return m_doubleClickWatch.IsRunning(); }

    void TriggerOnWillShow() { OnWillShow(); }
    void TriggerOnShown() { OnShown(); }
    void TriggerOnWillHide() { OnWillHide(); }
    void TriggerOnHidden() { OnHidden(); }

protected:
    // A click that only brings the window to the front mustn't buy anything.
    void OnFocus(bool hasFocus) override
    {
        if (hasFocus) WatchForDoubleClick();
    }

private:
    Sequence HideAfterShade();
    void EndHide();

    RunningSequence m_delayedHide;
    RunningSequence m_doubleClickWatch;
    PUBLISH(ViewController, Component, m_viewName, isPopup, shouldKeepInHistory, closeWithAndroidBackButton,
            useModalShade, m_shadeDismissal, m_showTopBar, targetFramerate)
};
ENUMERATORS(ViewController::ViewFramerate, Low, Medium, High)
