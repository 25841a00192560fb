#include "boosters/cards/BoosterCard.h"

#include "boosters/cards/BoosterCardEffects.h"
#include "boosters/cards/LockedBoosterEffect.h"
#include "boosters/modifiers/LockCardModifier.h"
#include "match/players/GamePlayer.h"
#include "match/state/ExecutableBooster.h"
#include "platform/drawing/Sprite.h"
#include "platform/motion/Tweens.h"
#include "platform/objects/SceneObject.h"
#include "platform/touch/ClickableItem.h"
#include "services/boosters/Booster.h"
#include "ui/widgets/DraggableObject.h"

#include <algorithm>

REGISTER_COMPONENT(BoosterCard)

void BoosterCard::SetUp(std::shared_ptr<ExecutableBooster> record, GamePlayer& player)
{
    m_executableBooster = std::move(record);
    m_booster = m_executableBooster->GetBooster();
    m_player = player;
    // Without a picture, the arch in the middle of the card stays dark.
    m_meshRender->SetEnabled(!m_booster->image.empty());
    if (!m_booster->image.empty()) m_meshRender->SetSprite(m_booster->image);
    m_cardEffects->SetupBooster(*this);
    m_cardEffects->BoosterMaterializedComplete.Add(this, &BoosterCard::OnEffectComplete);
    m_cardEffects->BoosterActivationComplete.Add(this, &BoosterCard::OnEffectComplete);

    m_draggable->SetDragEnabled(true);
    m_uiItem->OnClick.Add(this, &BoosterCard::CardClicked);
    m_draggable->OnDragBegin.Add(this, &BoosterCard::OnDragCardStart);
    m_draggable->OnDragUpdate.Add(this, &BoosterCard::OnDragCardUpdate);
    m_draggable->OnDragEnd.Add(this, &BoosterCard::OnDragCardEnd);
    if (m_executableBooster->m_activated) SetBoosterAsActivated();
    // The local player's cards lie face down once they were played, the other player's cards until then.
    const bool isFaceDown = IsLocalPlayer() ? IsActivated() : !IsActivated();
    FlipFace(isFaceDown, /*duration=*/0);
}

bool BoosterCard::IsLocalPlayer() const { return m_player->IsLocalPlayer(); }

// ---- played, locked, playable again ----

void BoosterCard::SetBoosterAsActivated()
{
    m_state = BoosterCardState::Activated;
    m_isDragging = false;
    m_draggable->SetDragEnabled(false);
    LockBooster(false); // the card could be played, so a lock on this device is wrong
}

void BoosterCard::SetBoosterNotActivated()
{
    m_state = BoosterCardState::InRack;
    m_draggable->SetDragEnabled(true);
    m_isDragging = true; // so that the end of the current touch isn't taken for a tap
    m_executableBooster->ClearTargets();
    m_executableBooster->m_activated = false;
    FlipFace(/*faceDown=*/!IsLocalPlayer(), /*duration=*/0.4f);
}

void BoosterCard::LockBooster(bool lock, float delay)
{
    if (m_locked == lock) return;
    m_locked = lock;
    if (lock) {
        // `delay` ends when the cause of the lock can be seen. The card turns grey a second later.
        m_cardEffects->Desaturate(/*duration=*/0.4f, /*delay=*/1 + delay);
        return;
    }
    m_cardEffects->Saturate(/*duration=*/0.4f, /*delay=*/0);
    if (m_lockNode) m_lockNode->AnimateOut();
    m_lockNode = nullptr;
}

void BoosterCard::LockUntil(int32_t turn, float delay)
{
    m_executableBooster->m_lockedUntil = std::max(m_executableBooster->m_lockedUntil, turn);
    LockBooster(true, delay);
    GetObject().AddComponent<LockCardModifier>().SetupTurnModifier(turn, *this); // unlocks the card in that turn
}

// Shows the padlock of a locked card.
void BoosterCard::ActivateBoosterModifier()
{
    if (m_locked && !m_lockNode)
        m_lockNode = SceneObject::Instantiate(*m_lockNodeTemplate, m_flipNode->GetObject().GetParent());
}

// ---- place in the hand ----

void BoosterCard::ArrangeCard(Vector3 position, Vector3 rotation, float delay, float duration)
{
    m_cardRestPosition = position;
    m_cardRestRotation = rotation;
    if (m_isOutsideFan || IsPickedUp()) return; // the card moves to its place later
    StopMoving();
    MoveLocalTo(GetTransform(), position, duration, Ease::InOutCubic).SetDelay(delay);
    RotateLocalTo(GetTransform(), rotation, duration, Ease::InOutCubic).SetDelay(delay);
    ScaleTo(GetTransform(), 1, duration, Ease::InOutCubic).SetDelay(delay);
}

void BoosterCard::StopMoving()
{
    KillTweens(GetTransform());
    m_isCardAnimating = false;
}

bool BoosterCard::IsInFan() const { return GetObject().IsActive() && !m_isOutsideFan; }

float BoosterCard::LocalScaleForSize(float size) const
{
    constexpr float LocalHand = 0.58f; // the scale of the local player's hand
    return size * LocalHand / GetObject().GetParent()->GetTransform().GetScale().x;
}

void BoosterCard::FlipFace(bool faceDown, float duration)
{
    m_isFaceDown = faceDown;
    // The other player's hand is upside down, but the backs of its cards are upright.
    const Vector3 back = IsLocalPlayer() ? Vector3(0, 180, 0) : Vector3(180, 0, 0);
    const Vector3 rotation = faceDown ? back : Vector3(0, 0, 0);
    KillTweens(*m_flipNode);
    if (duration > 0)
        RotateLocalTo(*m_flipNode, rotation, duration, Ease::InOutCubic);
    else
        m_flipNode->SetLocalEulerAngles(rotation);
}

void BoosterCard::SetSortingOrder(int offset)
{
    GetObject().VisitComponents<Renderer>(
        IncludeInactive, [offset](Renderer& part) { part.SetSortingOrder(part.GetSortingOrder() + offset); });
}

// ---- effects ----

void BoosterCard::PlayActivationEffect(float delay)
{
    m_isOutsideFan = true;
    StartSequence(m_cardEffects->AnimateCardDissolve(delay, /*discardCard=*/false, /*playSound=*/true));
}

void BoosterCard::DiscardBooster()
{
    StartSequence(m_cardEffects->AnimateCardDissolve(/*delay=*/0, /*discardCard=*/true, /*playSound=*/false));
}

void BoosterCard::PlayMaterializeEffect(float delay, float x)
{
    Appear(x);
    m_cardEffects->PlayMaterializeEffect(delay);
}

void BoosterCard::PlayMaterializeOpponentEffect(float delay, float x)
{
    Appear(x);
    m_cardEffects->PlayMaterializeOpponentEffect(delay);
}

void BoosterCard::Appear(float x)
{
    m_isOutsideFan = true;
    GetTransform().SetPosition({x, 0, -300});           // in front of the board
    GetTransform().SetRotation(Quaternion(1, 0, 0, 0)); // not rotated on the screen, whichever hand it is for
}

void BoosterCard::RevealCard()
{
    constexpr float FlightTime = 2.2f; // seconds until the card has arrived in the middle of the screen
    FlipFace(/*faceDown=*/false, /*duration=*/0.4f);
    SetBoosterAsActivated();
    PlayActivationEffect(FlightTime);
}
