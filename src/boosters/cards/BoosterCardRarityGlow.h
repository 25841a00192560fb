#pragma once

#include "platform/motion/Tween.h"
#include "platform/objects/Component.h"
#include "services/boosters/BoosterEnums.h"

class Sprite;

// The light around an epic card. Rare cards only have it if `forceGlow` is true.
class BoosterCardRarityGlow : public Component {
public:
    void SetRarity(RarityLevel rarity, bool forceGlow);
    // For a card in a match: an epic one lights up, the others stay dark.
    void SetRarityAnimated(RarityLevel rarity);
    void AnimateIn();
    void AnimateOut();
    void DesaturateGlow() { SetGrey(1); }
    void SaturateGlow() { SetGrey(0); }

protected:
    void OnWake() override;
    void OnUpdate() override;

private:
    void Show(Color color);
    void SetGrey(float grey);
    void Fade(float opacity, float size, float duration, float delay);

    Ref<Sprite> m_glow;
    Color m_epicColor, m_rareColor;

    float m_opacity = 0;
    float m_size = 1;
    float m_seed = 0; // shifts the flicker, so that no two glows flicker in step
    Tween m_fade;
    PUBLISH(BoosterCardRarityGlow, Component, m_glow, m_epicColor, m_rareColor)
};
