#include "home/PlayButtonDoors.h"

#include "menus/MenuScroller.h"
#include "platform/motion/Clip.h"
#include "platform/motion/ClipPlayer.h"
#include "platform/sound/Audio.h"
#include "platform/touch/ClickableItem.h"
#include "ui/display/SortingOrderSetter.h"
#include "ui/navigation/ViewController.h"

#include <algorithm>
#include <utility>

REGISTER_COMPONENT(PlayButtonDoors)

void PlayButtonDoors::OnWake()
{
    m_uiItem->OnDown.Add(this, &PlayButtonDoors::Down);
    m_uiItem->OnClick.Add(this, &PlayButtonDoors::Click);
    m_uiItem->OnRelease.Add(this, &PlayButtonDoors::Release);
}

void PlayButtonDoors::OnEnable()
{
    if (m_state == ButtonStates::Play) {
        m_animation->Sample(m_doorsOpen, m_doorsOpen->length); // the doors may have been moving when the page was left
        m_animation->Play(m_greenReleased);
        StartSequence(EnableButton(m_greenReleased->length));
    } else if (m_state == ButtonStates::Init) { // the doors are closed
        OpenLater();
    }
}

// If the doors are still closing after a click, the click is dropped. `CloseDoors` ends here with the component's other
// sequences, so it can't unlock the menus' pages itself.
void PlayButtonDoors::OnDisable()
{
    if (!std::exchange(m_isClosing, false)) return;
    if (MenuScroller* pager = MenuScroller::Instance()) pager->SetInteractionEnabled(true);
    m_state = ButtonStates::Init;
}

void PlayButtonDoors::ResetButton()
{
    m_state = ButtonStates::Init;
    m_interactable = true;
    OpenLater();
}

void PlayButtonDoors::OpenLater()
{
    m_opening.Stop();
    m_opening = StartSequence(OpenDoorsAfterDelay());
}

Sequence PlayButtonDoors::OpenDoorsAfterDelay()
{
    co_await Seconds(m_playButtonDoorsDelay);
    OnOpenDoors();
}

void PlayButtonDoors::OnOpenDoors()
{
    constexpr float EnabledBeforeEnd = 1; // the button works already during the last second of the clip

    Audio::Post("PLAY_BUTTON_DOORS_OPEN");
    m_state = ButtonStates::Play;
    m_buttonDown = false;
    DrawButtonBehindDoors();
    m_animation->Play(m_doorsOpen);
    StartSequence(EnableButton(std::max(0.0f, m_doorsOpen->length - EnabledBeforeEnd)));
}

Sequence PlayButtonDoors::EnableButton(float delay)
{
    co_await Seconds(delay);
    if (m_state != ButtonStates::Play) co_return; // clicked meanwhile
    m_interactable = true;
    DrawButtonInFrontOfDoors();
}

// The doors have the sorting order 0. What is called the button's shadow is the label on it.
void PlayButtonDoors::DrawButtonBehindDoors()
{
    m_greenButtonSortingOrder->SetSortingOrder(-3);
    m_greenButtonShadowSortingOrder->SetSortingOrder(-2);
}

void PlayButtonDoors::DrawButtonInFrontOfDoors()
{
    m_greenButtonSortingOrder->SetSortingOrder(2);
    m_greenButtonShadowSortingOrder->SetSortingOrder(4);
}

void PlayButtonDoors::Down()
{
    if (!m_interactable) return;
    m_buttonDown = true;
    if (m_state != ButtonStates::Play) return;
    Audio::Post("PLAY_BUTTON_DOWN");
    m_animation->Play(m_greenPressed);
}

void PlayButtonDoors::Release()
{
    if (m_state == ButtonStates::LookingForOpponent || !m_interactable || !m_buttonDown) return;
    Audio::Post("PLAY_BUTTON_RELEASE");
    m_animation->Play(m_greenReleased);
}

void PlayButtonDoors::Click()
{
    if (!m_interactable || !std::exchange(m_buttonDown, false) || m_state != ButtonStates::Play) return;
    Audio::Post("PLAY_BUTTON_CLICKED");
    m_interactable = false;
    m_state = ButtonStates::LookingForOpponent;
    StartSequence(CloseDoors());
}

Sequence PlayButtonDoors::CloseDoors()
{
    // While the doors close, the back key cancels the click, rather than closing the game.
    const Object subscriber; // removes the handler when this sequence ends
    bool isCancelled = false;
    GetComponentInParent<ViewController>()->OnBackPressed.Add(&subscriber, [&isCancelled] { isCancelled = true; });
    MenuScroller* pager = MenuScroller::Instance();
    m_isClosing = true;
    if (pager) pager->SetInteractionEnabled(false);
    Audio::Post("PLAY_BUTTON_DOORS_CLOSE");
    m_animation->Play(m_greenReleased);
    co_await Seconds(0.3f); // until the button is up again
    DrawButtonBehindDoors();
    m_animation->Play(m_closeDoors);
    co_await Seconds(0.9f); // until the doors are closed
    m_isClosing = false;
    if (pager) pager->SetInteractionEnabled(true);
    if (isCancelled)
        OnOpenDoors();
    else
        OnPlayClicked();
}
