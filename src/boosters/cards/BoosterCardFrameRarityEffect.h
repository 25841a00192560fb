#pragma once

#include "platform/motion/Tween.h"
#include "platform/objects/Component.h"
#include "services/boosters/BoosterEnums.h"

#include <string_view>

class BoosterCardRarityGlow;
class Sprite;

// The frame of a card by its rarity. A light wanders along those of rare and epic ones. Cards outside matches use it as
// a component on their frame.
class BoosterCardFrameRarityEffect : public Component {
public:
    // A light runs over the frame, too.
    void SetRarity(RarityLevel rarity, bool forceGlow = false);
    void PlayFlashAnimation();
    void DesaturateFrame() { SetGrey(1); }
    void SaturateFrame() { SetGrey(0); }

    static std::string_view FrameOf(RarityLevel rarity);
    static std::string_view CostPlateOf(RarityLevel rarity);
    // Moves the wandering light on by a frame. `time` starts again before it grows too long.
    static void MoveFrame(Sprite& frame, RarityLevel rarity, float& time);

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
