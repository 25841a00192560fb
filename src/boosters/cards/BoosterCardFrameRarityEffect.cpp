#include "boosters/cards/BoosterCardFrameRarityEffect.h"

#include "boosters/cards/BoosterCardRarityGlow.h"
#include "platform/drawing/Sprite.h"
#include "platform/motion/Tweens.h"
#include "platform/objects/Time.h"

#include <cmath>

REGISTER_COMPONENT(BoosterCardFrameRarityEffect)

std::string_view BoosterCardFrameRarityEffect::FrameOf(RarityLevel rarity)
{
    switch (rarity) {
    case RarityLevel::Rare:
        return "card_rare";
    case RarityLevel::Epic:
        return "card_epic";
    case RarityLevel::Basic:
        return "card_basic";
    default:
        return "card_common";
    }
}

std::string_view BoosterCardFrameRarityEffect::CostPlateOf(RarityLevel rarity)
{
    if (rarity == RarityLevel::Rare) return "cost_rare";
    return rarity == RarityLevel::Epic ? "cost_epic" : "cost_common";
}

void BoosterCardFrameRarityEffect::AnimateFrameTexture(Sprite& frame, RarityLevel rarity, float& time)
{
    if (rarity != RarityLevel::Rare && rarity != RarityLevel::Epic) return;
    // The time starts again when the light has made whole rounds. Otherwise the light would jump.
    time = std::fmod(time + Time::Delta(), rarity == RarityLevel::Epic ? 10.0f : 100.0f);
    frame.GetMaterial().SetFloat("_Glint", 1);
    frame.GetMaterial().SetVector("_TextureOffset", Vector4(time, 0.5f * time, 0.1f * time, 0));
}

void BoosterCardFrameRarityEffect::SetRarity(RarityLevel rarity, bool forceGlow)
{
    if (m_rarityGlow) m_rarityGlow->SetRarity(rarity, forceGlow);
    m_rarity = rarity;
    m_time = 0;
    if (rarity != RarityLevel::InitNotForUse) m_frame->SetSprite(FrameOf(rarity));
    m_frame->GetMaterial().SetFloat("_Glint", 0); // hides the wandering light of the previous rarity
    PlayFlashAnimation();
}

void BoosterCardFrameRarityEffect::PlayFlashAnimation()
{
    constexpr float Start = -2, End = 4; // of the light's way, beyond the edges of the frame

    m_flash.Kill();
    Material& frame = m_frame->GetMaterial();
    frame.SetVector("_Center", Vector2(GetTransform().GetPosition()));
    frame.SetFloat("_DistanceOffset", Start);
    m_flash = MaterialFloatTo(*m_frame, "_DistanceOffset", End, 1).SetDelay(0.5f).OnComplete(this, [this] {
        // All frames at rest have the same values, so that they are drawn in one batch.
        m_frame->GetMaterial().SetVector("_Center", Vector2(0, 0));
    });
}

void BoosterCardFrameRarityEffect::OnUpdate()
{
    if (!m_isGrey) AnimateFrameTexture(*m_frame, m_rarity, m_time);
}

void BoosterCardFrameRarityEffect::SetGrey(float grey)
{
    m_isGrey = grey > 0;
    m_frame->GetMaterial().SetFloat("_Glint", 0);              // hides the wandering light
    m_frame->GetMaterial().SetColor("_Tint", {1, 1, 1, grey}); // alpha 1: grey
    if (!m_rarityGlow) return;
    if (grey > 0)
        m_rarityGlow->DesaturateGlow();
    else
        m_rarityGlow->SaturateGlow();
}
