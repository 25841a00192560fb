#include "boosters/effects/BoosterCardTargetEffects.h"

#include "boosters/cards/BoosterCard.h"
#include "boosters/cards/BoosterCardManager.h"
#include "platform/motion/Tweens.h"
#include "platform/objects/SceneObject.h"

REGISTER_COMPONENT(BoosterDrawEffect)
REGISTER_COMPONENT(BoosterDiscardEffect)
REGISTER_COMPONENT(ActivateBoosterModifierEffect)
REGISTER_COMPONENT(BoosterHooverAndSlamEffect)

namespace {

constexpr float CardDistance = 300; // from the middle of one card to the next
constexpr float NoDelay = 0;
constexpr float LongestAnimation = 3; // seconds after which a card has appeared or burnt
constexpr float BurnTime = 0.5f;      // then the other cards close the gap

BoosterCard* CardOf(const Ref<SceneObject>& target) { return target ? target->GetComponent<BoosterCard>() : nullptr; }

} // namespace

void BoosterDrawEffect::OnStart()
{
    float x = -CardDistance * static_cast<float>(targets.size() - 1) / 2;
    for (const Ref<SceneObject>& target : targets) {
        if (BoosterCard* card = CardOf(target)) {
            target->SetActive(true); // drawn cards are hidden until now
            if (card->IsLocalPlayer())
                card->PlayMaterializeEffect(NoDelay, x);
            else
                card->PlayMaterializeOpponentEffect(NoDelay, x); // face down
        }
        x += CardDistance;
    }
    DestroyWithDelay(LongestAnimation);
}

void BoosterDiscardEffect::OnStart()
{
    if (auto* card = GetFirstTarget<BoosterCard>()) {
        card->DiscardBooster(); // burns it; the action has removed it from the hand
        card->GetObject().GetParent()->GetComponent<BoosterCardManager>()->ArrangeCardsWithDelay(BurnTime);
    }
    DestroyWithDelay(LongestAnimation);
}

void ActivateBoosterModifierEffect::OnStart()
{
    if (auto* card = GetFirstTarget<BoosterCard>()) card->ActivateBoosterModifier(); // shows the padlock
    DestroyWithDelay(0);
}

void BoosterHooverAndSlamEffect::OnStart()
{
    for (const Ref<SceneObject>& target : targets) {
        if (BoosterCard* card = CardOf(target); card && !card->IsPickedUp()) Animate(*card);
        if (instanceType != EffectInstanceCount::One) break; // the other cards have effects of their own
    }
    DestroyWithDelay(m_liftDuration + m_hooverDuration + m_slamDuration);
}

// Stops the card first: if it was just played, it may still be on its way back to the hand.
void BoosterHooverAndSlamEffect::Animate(BoosterCard& card) const
{
    card.StopMoving();
    const bool isLocal = card.IsLocalPlayer();
    Transform& transform = card.GetTransform();
    const Vector3 restPosition =
        card.GetObject().GetParent()->GetTransform().TransformPoint(card.GetCardRestPosition());
    const Vector3 outwards = restPosition + Vector3(0.05f * restPosition.x, 0, 0);
    const Vector3 above = outwards + (isLocal ? m_localHooverOffset : m_opponentHooverOffset);
    const Vector3 onWayBack = outwards + (isLocal ? m_localHooverMidOffset : m_opponentHooverMidOffset);
    TweenSequence(transform)
        .Append(MoveTo(transform, above, m_liftDuration, Ease::OutCubic))
        .Join(ScaleTo(transform, m_hooverScale, m_liftDuration, Ease::OutCubic))
        .AppendInterval(m_hooverDuration)
        .Append(MoveAlong(transform, {onWayBack, restPosition}, m_slamDuration, Ease::OutBounce, PathKind::Straight))
        .Join(ScaleTo(transform, 1, m_slamDuration, Ease::OutBounce));
    const bool isTilted = m_applyHooverRotation && !isLocal;
    TweenSequence(transform)
        .Append(RotateLocalTo(transform, isTilted ? m_hooverRotation : card.GetCardRestRotation(), m_liftDuration,
                              Ease::OutCubic))
        .AppendInterval(m_hooverDuration)
        .Append(RotateLocalTo(transform, card.GetCardRestRotation(), m_slamDuration / 2, Ease::InOutSine));
}
