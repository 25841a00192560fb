#include "boosters/cards/BoosterCardEffects.h"

#include "boosters/cards/BoosterCard.h"
#include "platform/drawing/ParticleSystem.h"
#include "platform/drawing/Sprite.h"
#include "platform/drawing/TextMesh.h"
#include "platform/motion/Tweens.h"
#include "platform/objects/SceneObject.h"
#include "platform/sound/Audio.h"
#include "services/boosters/Booster.h"

REGISTER_COMPONENT(BoosterCardEffects)

namespace {

// Of "_DissolveValue".
constexpr float Solid = -0.5f;
constexpr float Gone = 2.5f;

constexpr float ShadowAlpha = 0.4f;
constexpr float GlowAlpha = 1;

struct Look {
    std::string_view frame;
    std::string_view costPlate;
};

Look LookOf(RarityLevel rarity)
{
    switch (rarity) {
    case RarityLevel::Rare:
        return {"card_rare", "cost_rare"};
    case RarityLevel::Epic:
        return {"card_epic", "cost_epic"};
    case RarityLevel::Basic:
        return {"card_basic", "cost_common"};
    default:
        return {"card_common", "cost_common"};
    }
}

} // namespace

void BoosterCardEffects::SetupBooster(BoosterCard& card)
{
    m_card = card;
    const Booster& booster = *card.GetBooster();
    const Look look = LookOf(booster.rariry);
    m_frame->SetSprite(look.frame);
    m_costPlate->SetSprite(look.costPlate);
    m_cost->SetText(std::to_string(booster.manaCost));
    m_rarityGlow->SetAlpha(0);
    RestoreAfterActivation();
}

void BoosterCardEffects::RestoreAfterActivation()
{
    if (m_card->GetBooster()->rariry == RarityLevel::Epic) AlphaTo(*m_rarityGlow, GlowAlpha, 0.5f).SetDelay(0.5f);
}

void BoosterCardEffects::PlayMaterializeEffect(float delay) { StartSequence(Materialize(delay)); }

void BoosterCardEffects::PlayMaterializeOpponentEffect(float delay)
{
    m_card->FlipFace(true, 0);
    StartSequence(Materialize(delay));
}

Sequence BoosterCardEffects::Materialize(float delay)
{
    constexpr float Duration = 1.5f;
    GetTransform().SetLocalScale(m_card->ScaleInHand(1.4f));
    Dissolve(Gone, Gone, 0);
    m_shadow->SetAlpha(0);
    FadeShadow(ShadowAlpha, Duration, delay + 0.5f);
    if (delay > 0) co_await Seconds(delay);
    m_dissolveSystem->Play();
    Dissolve(Gone, Solid, Duration);
    co_await Seconds(Duration);
    PlayFlashAnimation(0);
    BoosterMaterializedComplete(*m_card);
}

Sequence BoosterCardEffects::AnimateCardDissolve(float delay, bool discardCard, bool playSound)
{
    if (delay > 0) co_await Seconds(delay);
    if (playSound) Audio::Post("BOOSTER_ACTIVATE", &GetObject());
    FadeShadow(0, 0.2f, 0);
    AlphaTo(*m_rarityGlow, 0, 0.2f);
    ScaleTo(GetTransform(), m_card->ScaleInHand(1.3f), 0.25f, Ease::InBack);
    m_dissolveSystem->Play();
    Dissolve(Solid, Gone, 0.5f);
    co_await Seconds(0.5f);
    if (discardCard) {
        GetObject().SetActive(false);
        co_return;
    }
    Dissolve(Solid, Solid, 0);
    m_shadow->SetAlpha(ShadowAlpha);
    GetTransform().SetLocalScale(1);
    if (m_card->IsLocalPlayer()) m_card->FlipFace(true, 0);
    BoosterActivationComplete(*m_card);
}

void BoosterCardEffects::PlayFlashAnimation(float delay)
{
    const Vector3 center = GetTransform().GetPosition();
    ForEachPart([&](Renderer& part) {
        part.GetMaterial().SetVector("_Center", Vector2(center));
        part.GetMaterial().SetFloat("_DistanceOffset", -1.3f);
        MaterialFloatTo(part, "_DistanceOffset", 1.3f, 0.35f).SetDelay(delay);
    });
}

void BoosterCardEffects::SetGrey(float grey, float duration, float delay)
{
    ForEachPart([&](Renderer& part) {
        KillTweens(part, true);
        MaterialColorTo(part, "_Tint", {1, 1, 1, grey}, duration).SetDelay(delay);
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
    m_parts->VisitComponents<Renderer>(true, function);
}

void BoosterCardEffects::FadeShadow(float alpha, float duration, float delay)
{
    AlphaTo(*m_shadow, alpha, duration).SetDelay(delay);
}
