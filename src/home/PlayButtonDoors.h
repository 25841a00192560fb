#pragma once

#include "platform/objects/Component.h"
#include "platform/objects/Event.h"

#include <memory>

class ClickableItem;
class ClipPlayer;
class SortingOrderSetter;
struct Clip;

// The play button, in a boathouse whose doors open to show it, and close after a click.
class PlayButtonDoors : public Component {
public:
    // `Init`: the doors are closed, and will open. `LookingForOpponent`: the button was clicked, though the doors may
    // still be closing.
    enum class ButtonStates { Init = 0, Play = 1, LookingForOpponent = 2 };

    // Raised when the doors have closed after a click.
    Event<> OnPlayClicked;

    ButtonStates GetButtonState() const { return m_state; }
    bool IsInteractable() const { return m_interactable; }
    void SetInteractive(bool interactive) { m_interactable = interactive; }
    // Opens the doors at once, for example when there is no match after all.
    void OnOpenDoors();
    // Opens the doors after `m_playButtonDoorsDelay`.
    void ResetButton();

protected:
    void OnWake() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    void Down();
    void Release();
    void Click();
    void OpenLater();
    Sequence OpenDoorsAfterDelay();
    Sequence EnableButton(float delay);
    Sequence CloseDoors();
    void DrawButtonBehindDoors();
    void DrawButtonInFrontOfDoors();

    Ref<ClickableItem> m_uiItem;
    Ref<ClipPlayer> m_animation;
    std::shared_ptr<const Clip> m_greenPressed;
    std::shared_ptr<const Clip> m_closeDoors;
    std::shared_ptr<const Clip> m_greenReleased;
    std::shared_ptr<const Clip> m_doorsOpen;
    Ref<SortingOrderSetter> m_greenButtonSortingOrder;
    Ref<SortingOrderSetter> m_greenButtonShadowSortingOrder; // the label on the button
    float m_playButtonDoorsDelay = 1.5f;                     // seconds

    bool m_interactable = false;
    ButtonStates m_state = ButtonStates::Init;
    bool m_buttonDown = false;
    bool m_isClosing = false; // the doors are closing after a click
    RunningSequence m_opening;
    PUBLISH(PlayButtonDoors, Component, m_uiItem, m_animation, m_greenPressed, m_closeDoors, m_greenReleased,
            m_doorsOpen, m_greenButtonSortingOrder, m_greenButtonShadowSortingOrder, m_playButtonDoorsDelay)
};
