#include "boosters/cards/BoosterCardEffects.h"

#include "boosters/cards/BoosterCard.h"
#include "boosters/cards/BoosterCardFrameRarityEffect.h"
#include "boosters/cards/BoosterCardRarityGlow.h"
#include "boosters/cards/ShadowProjector.h"
#include "boosters/effects/EffectFactory.h"
#include "platform/drawing/ParticleSystem.h"
#include "platform/drawing/Sprite.h"
#include "platform/drawing/TextMesh.h"
#include "platform/motion/Tweens.h"
#include "platform/objects/SceneObject.h"
#include "services/boosters/Booster.h"

REGISTER_COMPONENT(BoosterCardEffects)

namespace {

// Values of the shader's "_DissolveValue": how far the card has burnt.
constexpr float Solid = -0.5f;
constexpr float Gone = 2.5f;

} // namespace

void BoosterCardEffects::SetupBooster(BoosterCard& card)
{
    m_card = card;
    const Booster& booster = *card.GetBooster();
    m_frame->SetSprite(BoosterCardFrameRarityEffect::FrameOf(booster.rariry));
    if (booster.rariry == RarityLevel::Rare) m_frame->GetMaterial().SetColor("_Ember", m_rareFire);
    if (booster.rariry == RarityLevel::Epic) m_frame->GetMaterial().SetColor("_Ember", m_epicFire);
    m_costPlate->SetSprite(BoosterCardFrameRarityEffect::CostPlateOf(booster.rariry));
    m_cost->SetText(std::to_string(booster.manaCost));
    // Shows the opponent's last card, which only the local player's mirror would copy.
    m_mirror->SetActive(booster.boosterInternalName == "mirror" && card.IsLocalPlayer());
    RestoreAfterActivation(); // shows the glow
}

void BoosterCardEffects::OnUpdate()
{
    if (m_card) BoosterCardFrameRarityEffect::AnimateFrameTexture(*m_frame, m_card->GetBooster()->rariry, m_time);
}

void BoosterCardEffects::RestoreAfterActivation() { m_rarityGlow->SetRarityAnimated(m_card->GetBooster()->rariry); }

void BoosterCardEffects::PlayMaterializeEffect(float delay) { StartSequence(Materialize(delay)); }

void BoosterCardEffects::PlayMaterializeOpponentEffect(float delay)
{
    m_card->FlipFace(/*faceDown=*/true, /*duration=*/0);
    StartSequence(Materialize(delay));
}

Sequence BoosterCardEffects::Materialize(float delay)
{
    constexpr float Duration = 1.5f;
    GetTransform().SetLocalScale(m_card->LocalScaleForSize(1.4f));
    Dissolve(Gone, Gone, /*duration=*/0); // hides the card at once
    m_shadow->FadeIn(Duration, delay + 0.5f);
    if (delay > 0) co_await Seconds(delay);
    m_dissolveSystem->Play();
    Dissolve(Gone, Solid, Duration);
    co_await Seconds(Duration);
    PlayFlashAnimation(/*delay=*/0);
    BoosterMaterializedComplete(*m_card);
}

Sequence BoosterCardEffects::AnimateCardDissolve(float delay, bool discardCard, bool playSound)
{
    if (delay > 0) co_await Seconds(delay);
    if (playSound) EffectFactory::PlaySound("BOOSTER_ACTIVATE", &GetObject());
    m_shadow->FadeOut(0.2f);
    m_rarityGlow->AnimateOut();
    ScaleTo(GetTransform(), m_card->LocalScaleForSize(1.3f), 0.25f, Ease::InBack);
    m_dissolveSystem->Play();
    Dissolve(Solid, Gone, 0.5f);
    co_await Seconds(0.5f);
    if (discardCard) {
        GetObject().SetActive(false);
        co_return;
    }
    Dissolve(Solid, Solid, /*duration=*/0); // the whole card is back at once
    m_shadow->FadeIn(/*duration=*/0.2f, /*delay=*/0);
    if (!m_card->IsPickedUp()) { // a card that the player has picked up to read stays as it is
        GetTransform().SetLocalScale(1);
        // Face down, or face up if the run was aborted and the card can be played again.
        if (m_card->IsLocalPlayer()) m_card->FlipFace(/*faceDown=*/m_card->IsActivated(), /*duration=*/0);
    }
    BoosterActivationComplete(*m_card);
}

void BoosterCardEffects::PlayFlashAnimation(float delay)
{
    constexpr float Start = -1.3f, End = 1.3f; // of the light's way, beyond the edges of the card
    const auto showLightAt = [this](float offset) {
        ForEachPart([offset](Renderer& part) { part.GetMaterial().SetFloat("_DistanceOffset", offset); });
    };
    m_flash.Kill();
    const Vector3 center = GetTransform().GetPosition();
    ForEachPart([&](Renderer& part) { part.GetMaterial().SetVector("_Center", Vector2(center)); });
    showLightAt(Start);
    m_flash = TweenValue(*this, Start, End, 0.35f, showLightAt).SetDelay(delay);
}

void BoosterCardEffects::SetGrey(float grey, float duration, float delay)
{
    ForEachPart([&](Renderer& part) {
        CompleteTweens(part);
        MaterialColorTo(part, "_Tint", {1, 1, 1, grey}, duration).SetDelay(delay); // alpha 1: grey
    });
}

void BoosterCardEffects::Dissolve(float from, float to, float duration)
{
    const Vector3 center = GetTransform().GetPosition() + Vector3(0, 50, 0);
    ForEachPart([&](Renderer& part) {
        part.GetMaterial().SetVector("_Center", Vector2(center));
        part.GetMaterial().SetFloat("_DissolveValue", from);
        if (duration > 0) MaterialFloatTo(part, "_DissolveValue", to, duration);
    });
}

void BoosterCardEffects::ForEachPart(const std::function<void(Renderer&)>& function) const
{
    m_parts->VisitComponents<Renderer>(IncludeInactive, function);
}
