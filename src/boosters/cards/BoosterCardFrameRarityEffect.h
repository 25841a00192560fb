#pragma once

#include "platform/motion/Tween.h"
#include "platform/objects/Component.h"
#include "services/boosters/BoosterEnums.h"

#include <string_view>

class BoosterCardRarityGlow;
class Sprite;

// The frame of a card, which shows its rarity. A light wanders along the frames of rare and epic cards. Cards outside
// matches have this component; those in matches only use its static functions.
class BoosterCardFrameRarityEffect : public Component {
public:
    // Changes the frame, and lets a light run over it once. With `forceGlow`, rare cards glow like epic ones.
    void SetRarity(RarityLevel rarity, bool forceGlow = false);
    void PlayFlashAnimation();
    void DesaturateFrame() { SetGrey(1); }
    void SaturateFrame() { SetGrey(0); }

    static std::string_view FrameOf(RarityLevel rarity);
    static std::string_view CostPlateOf(RarityLevel rarity);
    // Moves the wandering light on. Call it once a frame, with a variable for `time` that this card alone uses.
    static void AnimateFrameTexture(Sprite& frame, RarityLevel rarity, float& time);

protected:
    void OnUpdate() override;

private:
    void SetGrey(float grey);

    Ref<Sprite> m_frame;
    Ref<BoosterCardRarityGlow> m_rarityGlow; // may be missing
    RarityLevel m_rarity = RarityLevel::InitNotForUse;
    float m_time = 0;
    bool m_isGrey = false;
    Tween m_flash;
    PUBLISH(BoosterCardFrameRarityEffect, Component, m_frame, m_rarityGlow)
};
