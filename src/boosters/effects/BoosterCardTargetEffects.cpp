#include "boosters/effects/BoosterCardTargetEffects.h"

#include "boosters/cards/BoosterCard.h"
#include "platform/motion/Tweens.h"
#include "platform/objects/SceneObject.h"

REGISTER_COMPONENT(BoosterDrawEffect)
REGISTER_COMPONENT(BoosterDiscardEffect)
REGISTER_COMPONENT(ActivateBoosterModifierEffect)
REGISTER_COMPONENT(BoosterHooverAndSlamEffect)

namespace {

constexpr float CardDistance = 300;
constexpr float LongEnough = 3; // for every animation that an effect has started

BoosterCard* CardOf(const Ref<SceneObject>& target) { return target ? target->GetComponent<BoosterCard>() : nullptr; }

} // namespace

void BoosterDrawEffect::OnStart()
{
    float x = -CardDistance * static_cast<float>(targets.size() - 1) / 2;
    for (const Ref<SceneObject>& target : targets) {
        if (BoosterCard* card = CardOf(target)) {
            target->SetActive(true);
            if (card->IsLocalPlayer())
                card->PlayMaterializeEffect(0, x);
            else
                card->PlayMaterializeOpponentEffect(0, x);
        }
        x += CardDistance;
    }
    DestroyWithDelay(LongEnough);
}

void BoosterDiscardEffect::OnStart()
{
    if (auto* card = GetFirstTarget<BoosterCard>()) card->DiscardBooster();
    DestroyWithDelay(LongEnough);
}

void ActivateBoosterModifierEffect::OnStart()
{
    if (auto* card = GetFirstTarget<BoosterCard>()) card->ActivateBoosterModifier();
    DestroyWithDelay(0);
}

void BoosterHooverAndSlamEffect::OnStart()
{
    for (const Ref<SceneObject>& target : targets) {
        if (const BoosterCard* card = CardOf(target)) Animate(target->GetTransform(), card->IsLocalPlayer());
        if (instanceType != EffectInstanceCount::One) break;
    }
    DestroyWithDelay(m_liftDuration + m_hooverDuration + m_slamDuration);
}

void BoosterHooverAndSlamEffect::Animate(Component& card, bool isLocal) const
{
    Transform& transform = card.GetTransform();
    const Vector3 place = transform.GetPosition(), scale = transform.GetLocalScale();
    const Vector3 outwards = place + Vector3(0.05f * place.x, 0, 0);
    const Vector3 above = outwards + (isLocal ? m_localHooverOffset : m_opponentHooverOffset);
    const Vector3 between = outwards + (isLocal ? m_localHooverMidOffset : m_opponentHooverMidOffset);
    TweenSequence(card)
        .Append(MoveTo(transform, above, m_liftDuration, Ease::OutCubic))
        .Join(ScaleTo(transform, scale * m_hooverScale, m_liftDuration, Ease::OutCubic))
        .AppendInterval(m_hooverDuration)
        .Append(MoveAlong(transform, {between, place}, m_slamDuration, Ease::OutBounce, PathKind::Straight))
        .Join(ScaleTo(transform, scale, m_slamDuration, Ease::OutBounce));
    if (!m_applyHooverRotation || isLocal) return;
    TweenSequence(card)
        .Append(RotateLocalTo(transform, m_hooverRotation, m_liftDuration, Ease::OutCubic))
        .AppendInterval(m_hooverDuration)
        .Append(RotateLocalTo(transform, Vector3(0, 0, 0), m_slamDuration / 2, Ease::InOutSine));
}
