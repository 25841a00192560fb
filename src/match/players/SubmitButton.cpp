#include "match/players/SubmitButton.h"

#include "match/board/GameBoard.h"
#include "match/flow/GameFlow.h"
#include "match/players/LocalGamePlayer.h"
#include "platform/motion/ClipPlayer.h"
#include "platform/sound/Audio.h"
#include "platform/touch/ClickableItem.h"
#include "ui/display/SortingOrderSetter.h"

#include <utility>

REGISTER_COMPONENT(SubmitButton)

namespace {

constexpr float ReleaseTime = 0.4f; // seconds from the clip of the release to the clip of the turn's end

} // namespace

void SubmitButton::OnWake()
{
    GameFlow& match = *GameFlow::Instance();
    match.OnTurnBegin.Add(this, &SubmitButton::OnTurnBegin);
    match.OnTurnEnd.Add(this, &SubmitButton::OnTurnEnd);
}

void SubmitButton::OnStart()
{
    m_uiItem->OnDown.Add(this, &SubmitButton::OnDown);
    m_uiItem->OnClick.Add(this, &SubmitButton::OnClick);
    m_uiItem->OnRelease.Add(this, &SubmitButton::OnRelease);
}

void SubmitButton::OnTurnBegin(const Turn& turn)
{
    m_buttonDown = false;
    if (!turn.GetPlayer()->IsLocalPlayer()) {
        m_interactable = false;
        return;
    }
    Audio::Post("SUBMIT_BUTTON_START_YOUR_TURN");
    GameFlow::Instance()->GetGameBoard().OnBoardChanged.Add(this, &SubmitButton::OnBoardChanges);
    m_state = ButtonStates::Yellow;
    // `Shadow` is the look of the pressed button. Each colour's `Shadow` lies over that colour, and green lies over
    // yellow.
    m_yellowButtonSortingOrder->SetSortingOrder(-3);
    m_yellowButtonShadowSortingOrder->SetSortingOrder(-2);
    m_greenButtonSortingOrder->SetSortingOrder(3);
    m_greenButtonShadowSortingOrder->SetSortingOrder(4);
    m_animation->Play(m_yourTurnAnimation);
    m_enablingLater = StartSequence(SetInteractiveWithDelay(true, m_yourTurnAnimation->length));
}

void SubmitButton::OnTurnEnd(const Turn& turn)
{
    if (!turn.GetPlayer()->IsLocalPlayer()) return;
    GameFlow::Instance()->GetGameBoard().OnBoardChanged.Remove(this, &SubmitButton::OnBoardChanges);
    m_enablingLater.Stop();
    m_interactable = false;
    if (m_state == ButtonStates::OpponentsTurn) return; // `OnClick` has shown the end of the turn already
    Audio::Post("SUBMIT_BUTTON_END_YOUR_TURN");
    m_animation->Play(m_state == ButtonStates::Yellow ? m_yellowButtonTurnEndAnimation : m_greenButtonTurnEndAnimation);
    m_state = ButtonStates::OpponentsTurn;
}

void SubmitButton::OnBoardChanges()
{
    const GameFlow& match = *GameFlow::Instance();
    if (!match.IsLocalPlayersTurn()) return;
    ChangeButtonState(match.GetLocalPlayer().HasValidWord() ? ButtonStates::Highlight : ButtonStates::Yellow);
}

void SubmitButton::ChangeButtonState(ButtonStates state)
{
    if (state == m_state) return;
    m_state = state;
    if (state == ButtonStates::Yellow) {
        m_animation->Play(m_buttonFadeAnimation);
        Audio::Post("SUBMIT_BUTTON_YELLOW_STATE");
    } else if (state == ButtonStates::Highlight) {
        m_animation->Play(m_buttonHighlightAnimation);
        Audio::Post("SUBMIT_BUTTON_GREEN_STATE");
    }
}

bool SubmitButton::IsInteractable() const { return m_interactable && !m_localGamePlayer->IsTurnFinished(); }

void SubmitButton::OnDown()
{
    if (!IsInteractable()) return;
    m_buttonDown = true;
    m_animation->Play(m_state == ButtonStates::Highlight ? m_greenButtonPessedAnimation
                                                         : m_yellowButtonPessedAnimation);
}

void SubmitButton::OnClick()
{
    if (!m_buttonDown || !IsInteractable()) return;
    m_buttonDown = false;
    m_localGamePlayer->SubmitWord();
    if (m_state == ButtonStates::Yellow) { // the tiles form no word, so the turn goes on
        m_animation->Play(m_yellowButtonReleaseAnimation);
        return;
    }
    if (m_state != ButtonStates::Highlight) return; // the turn has ended meanwhile, and `OnTurnEnd` has shown that
    m_interactable = false;
    m_state = ButtonStates::OpponentsTurn;
    StartSequence(SubmitAnimation());
    Audio::Post("SUBMIT_BUTTON_END_YOUR_TURN");
}

// Shows the button released after a press that wasn't a click: the finger slid off, or the time ran out meanwhile. Once
// `OnTurnEnd` has switched the button off, there is nothing left to show.
void SubmitButton::OnRelease()
{
    if (!std::exchange(m_buttonDown, false) || !m_interactable) return;
    if (m_state == ButtonStates::Yellow) m_animation->Play(m_yellowButtonReleaseAnimation);
    if (m_state == ButtonStates::Highlight) m_animation->Play(m_greenButtonReleaseAnimation);
}

Sequence SubmitButton::SetInteractiveWithDelay(bool interactive, float seconds)
{
    co_await Seconds(seconds);
    m_interactable = interactive;
}

Sequence SubmitButton::SubmitAnimation()
{
    m_animation->Play(m_greenButtonReleaseAnimation);
    co_await Seconds(ReleaseTime);
    m_animation->Play(m_greenButtonTurnEndAnimation);
}
