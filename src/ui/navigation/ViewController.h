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

// Makes its object a screen or a popup on the navigation stack. A screen's own component holds one and listens to it.
//
//     {"type": "ViewController", "isPopup": true, "m_shadeDismissal": false, "targetFramerate": "High"}
class ViewController : public Component {
public:
    enum class ViewFramerate { Low = 15, Medium = 30, High = 60 }; // frames per second

    Event<> OnWillShow;
    Event<> OnShown; // its animation has ended
    Event<> OnWillHide;
    Event<> OnHidden;
    Event<> OnBackPressed;

    ViewNames m_viewName = ViewNames::Unknown;
    bool isPopup = false; // the views below stay visible
    // Stays on the stack while it is covered, and is shown again.
    bool shouldKeepInHistory = true;
    bool closeWithAndroidBackButton = true;
    bool useModalShade = true;    // dims what is behind
    bool m_shadeDismissal = true; // a tap on the shade closes it
    bool m_showTopBar = false;    // lifts the top bar above the shade
    ViewFramerate targetFramerate = ViewFramerate::Medium;

    // Called by the navigation; screens call `NavigationManager::Push` and `Pop`.
    virtual void Push(bool animated);
    virtual void Pop(bool animated);
    void WatchForDoubleClick(); // also called when a view that lay on it has gone
    virtual void OnBackButtonPressed();
    bool HandlesBackButton() const { return OnBackPressed.HasSubscribers(); }
    // True while the second click of a double click may still come, which was meant for what opened the view or lay on
    // it. Buttons that cost something ignore clicks until then.
    bool IsDoubleClickPending() const { return m_doubleClickWatch.IsRunning(); }

    void TriggerOnWillShow() { OnWillShow(); }
    void TriggerOnShown() { OnShown(); }
    void TriggerOnWillHide() { OnWillHide(); }
    void TriggerOnHidden() { OnHidden(); }

protected:
    // The click that brings the window to the front mustn't buy anything.
    void OnFocus(bool hasFocus) override
    {
        if (hasFocus) WatchForDoubleClick();
    }

private:
    Sequence HideBehindShade();
    void EndHide();

    RunningSequence m_delayedHide;
    RunningSequence m_doubleClickWatch;
    PUBLISH(ViewController, Component, m_viewName, isPopup, shouldKeepInHistory, closeWithAndroidBackButton,
            useModalShade, m_shadeDismissal, m_showTopBar, targetFramerate)
};
ENUMERATORS(ViewController::ViewFramerate, Low, Medium, High)
