#include "boosters/BoosterExecutor.h"
#include "boosters/cards/BoardHighlight.h"
#include "boosters/cards/BoosterCard.h"
#include "boosters/cards/BoosterCardEffects.h"
#include "boosters/cards/BoosterCardManager.h"
#include "boosters/cards/CardToolTip.h"
#include "effects/VelocityAngler.h"
#include "match/flow/GameFlow.h"
#include "match/players/GamePlayer.h"
#include "match/popups/FeedbackMessage.h"
#include "platform/drawing/Camera.h"
#include "platform/motion/Tweens.h"
#include "platform/objects/Time.h"
#include "platform/sound/Audio.h"
#include "platform/touch/BoxCollider.h"
#include "platform/touch/ClickableItem.h"
#include "ui/widgets/DraggableObject.h"
#include "ui/widgets/LocalLerpToPosition.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace {

constexpr Vector3 InFront{0, 0, -300}; // of the other cards
constexpr float MinDragDistance = 7;   // if the finger moves less, the touch is a tap
constexpr float BoardCentreY = -40;
constexpr float TiltAfterDrag = 0.5f; // seconds for which the card still tilts as it moves

} // namespace

// ---- tooltip ----

void BoosterCard::CardClicked()
{
    if (!IsLocalPlayer() && !IsActivated()) return; // the other player's hand stays hidden
    if (m_isDragging || m_isCardAnimating) return;
    m_dragStartValid = false; // a slide of the finger as it is lifted must not drag the card
    if (m_tooltipVisibleOnCard) {
        CardToolTip::Instance()->HideTooltip(CardToolTip::ReturnCard);
        return;
    }
    ShowToolTip();
    AnimateCardNudge();
}

void BoosterCard::ShowToolTip()
{
    m_cardEffects->PlayFlashAnimation(/*delay=*/0.5f);
    if (IsLocalPlayer() && m_isFaceDown) FlipFace(/*faceDown=*/false, /*duration=*/0.3f);
    const Transform& hand = GetObject().GetParent()->GetTransform();
    const Vector2 size = Vector2(m_collider->GetSize()) * LocalScaleForSize(m_scaleValue) * hand.GetScale().x;
    CardToolTip::Instance()->ShowToolTip(hand.TransformPoint(RaisedPosition()), {size, 0}, *this);
    m_tooltipVisibleOnCard = true;
}

void BoosterCard::HideToolTipOnCard()
{
    if (IsLocalPlayer() && IsActivated()) FlipFace(/*faceDown=*/true, /*duration=*/0.4f);
    m_tooltipVisibleOnCard = false;
    AnimateCardDown();
}

// Where the card is shown with its tooltip: above its place in the hand, but wholly on the screen.
Vector3 BoosterCard::RaisedPosition() const
{
    constexpr Vector2 Margin(10, 30); // the plate with the cost hangs over the card's edge
    const Transform& hand = GetObject().GetParent()->GetTransform();
    Vector3 raised = hand.TransformPoint(m_cardRestPosition + Vector3(0, 120, -300));
    const Vector2 half = Vector2(m_collider->GetSize()) * LocalScaleForSize(m_scaleValue) * hand.GetScale().x / 2.0f;
    const Rect screen = Camera::Main()->GetExtents();
    const Vector2 reach = screen.Size() / 2.0f - half - Margin;
    raised.x = std::clamp(raised.x, -reach.x, reach.x);
    raised.y = std::clamp(raised.y, -reach.y, reach.y);
    return hand.InverseTransformPoint(raised);
}

// Raises the card to the place where it is shown with its tooltip.
void BoosterCard::AnimateCardNudge()
{
    KillTweens(GetTransform());
    m_isCardAnimating = true;
    RotateTo(GetTransform(), Vector3(0, 0, 0), 0.5f, Ease::InOutCubic);
    ScaleTo(GetTransform(), LocalScaleForSize(m_scaleValue), 0.25f, Ease::InOutCubic);
    MoveLocalAlong(GetTransform(), {m_cardRestPosition + InFront, RaisedPosition()}, 0.2f, Ease::OutCubic)
        .OnComplete(this, [this] { m_isCardAnimating = false; });
}

void BoosterCard::AnimateCardDown()
{
    if (IsBeingDragged()) return;
    KillTweens(GetTransform());
    m_isCardAnimating = true;
    Audio::Post("BOOSTER_RETURN_TO_HAND", &GetObject());
    RotateLocalTo(GetTransform(), m_cardRestRotation, 0.5f, Ease::InOutCubic);
    ScaleTo(GetTransform(), 1, 0.35f, Ease::OutCubic);
    MoveLocalAlong(GetTransform(), {m_cardRestPosition + InFront, m_cardRestPosition}, 0.35f, Ease::OutCubic)
        .OnComplete(this, [this] { m_isCardAnimating = false; });
}

// ---- dragging ----

bool BoosterCard::IsBeingDragged() const { return m_isDragging && m_draggable->IsBeingDragged(); }

void BoosterCard::OnDragCardStart()
{
    if (!IsLocalPlayer()) return;
    m_dropedOverBoard = false;
    m_dragStartValid = false;
    m_isDragging = false;
    m_time = Time::Now();
}

void BoosterCard::OnDragCardUpdate(Vector3 position)
{
    if (!IsLocalPlayer()) return;
    if (!std::exchange(m_dragStartValid, true)) m_dragStartPosition = position;
    if (glm::distance(position, m_dragStartPosition) > MinDragDistance) MoveWith(position);
    const bool isHeld = m_uiItem->IsHeld() && Time::Now() - m_time > m_holdDelayToolTip;
    if (!m_isDragging && !m_tooltipVisibleOnCard && isHeld) {
        ShowToolTip();
        AnimateCardNudge();
    }
    m_dropedOverBoard = IsCardOverBoard(position);
    BoardHighlight::Instance()->SetHighlight(m_isDragging && !m_player->IsTurnFinished() && m_dropedOverBoard);
    m_velocityAngler->TurnOfAt(Time::Now() + TiltAfterDrag); // ends the tilt at that time
}

void BoosterCard::MoveWith(Vector3 finger)
{
    m_isCardAnimating = false;
    if (!std::exchange(m_isDragging, true)) {
        KillTweens(GetTransform());
        ScaleTo(GetTransform(), LocalScaleForSize(m_scaleValue), 0.25f, Ease::InOutCubic);
        Audio::Post("BOOSTER_CARD_DRAG_START", &GetObject());
    }
    if (std::exchange(m_tooltipVisibleOnCard, false)) CardToolTip::Instance()->HideTooltip(CardToolTip::LeaveCard);
    m_lerpController->MoveTowards(finger + m_dragOffset);
}

bool BoosterCard::IsCardOverBoard(Vector3 position) const
{
    const Vector2 reach = BoardHighlight::Instance()->GetHighLightDimensions() / 2.0f;
    const Vector3 card = position + m_dragOffset;
    return std::abs(card.x) < reach.x && std::abs(card.y - BoardCentreY) < reach.y;
}

void BoosterCard::OnDragCardEnd()
{
    // A touch that has only shown or hidden the tooltip hasn't moved the card.
    if (!IsLocalPlayer() || m_tooltipVisibleOnCard || m_isCardAnimating) return;
    if (CanBePlayed()) {
        ActivateBooster();
    } else if (!IsActivated()) {
        if (m_dropedOverBoard) ExplainRefusal();
        SetInRack();
        Audio::Post("BOOSTER_RETURN_TO_HAND", &GetObject());
    }
    m_dropedOverBoard = false;
    BoardHighlight::Instance()->SetHighlight(false);
}

bool BoosterCard::CanBePlayed() const
{
    const GameFlow& match = *GameFlow::Instance();
    return m_isDragging && m_dropedOverBoard && !IsActivated() && !m_locked && !m_player->IsTurnFinished() &&
           !match.GetBoosterExecutor()->IsBoosterExecuting() && match.IsConnectedToRoom();
}

// Says nothing while another booster runs: the player can see that.
void BoosterCard::ExplainRefusal() const
{
    const char* reason = m_player->IsTurnFinished()                   ? "feedback.booster_on_opp_turn"
                         : m_locked                                   ? "feedback.booster.locked"
                         : !GameFlow::Instance()->IsConnectedToRoom() ? "ui.connection_lost"
                                                                      : nullptr;
    if (reason)
        FeedbackMessage::Instance()->ShowFeedbackMessage(reason, FeedbackMessage::FeedbackType::Error,
                                                         FeedbackMessage::MessagePosition::Middle);
}

void BoosterCard::ActivateBooster()
{
    SetBoosterAsActivated();
    BoosterActivated(*this); // upon this, the hand runs the booster, or makes the card playable again
}

void BoosterCard::SetInRack()
{
    BoosterCanceled(*this); // upon this, the hand moves the card back to its place
    ScaleTo(GetTransform(), 1, 0.35f, Ease::OutCubic);
}
