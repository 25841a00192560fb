#pragma once

#include "platform/motion/Tween.h"
#include "platform/objects/Component.h"
#include "platform/objects/Event.h"

#include <functional>
#include <string_view>
#include <vector>

class BoosterCard;
class BoosterCardRarityGlow;
class ParticleSystem;
class Renderer;
class ShadowProjector;
class Sprite;
class TextMesh;

// Draws a booster card by its rarity, lets the card appear and burn, and turns it grey while it is locked. All parts of
// the card use the shader "card".
class BoosterCardEffects : public Component {
public:
    Event<BoosterCard&> BoosterMaterializedComplete;
    Event<BoosterCard&> BoosterActivationComplete; // the card has burnt, and may return to the hand

    void SetupBooster(BoosterCard& card);

    // Let a new card appear: the first one face up, the second one face down.
    void PlayMaterializeEffect(float delay);
    void PlayMaterializeOpponentEffect(float delay);
    // Burns the card. Afterwards it is hidden if `discardCard`, and whole again otherwise.
    Sequence AnimateCardDissolve(float delay, bool discardCard, bool playSound);
    // Brings back the glow that a card has lost by burning.
    void RestoreAfterActivation();
    // Lets a light run over the card.
    void PlayFlashAnimation(float delay);

    void Desaturate(float duration, float delay) { SetGrey(1, duration, delay); }
    void Saturate(float duration, float delay) { SetGrey(0, duration, delay); }

protected:
    void OnUpdate() override;

private:
    Sequence Materialize(float delay);
    void SetGrey(float grey, float duration, float delay);
    void Dissolve(float from, float to, float duration);
    void ForEachPart(const std::function<void(Renderer&)>& function) const;

    Ref<SceneObject> m_parts; // everything that burns
    Ref<Sprite> m_frame;
    Ref<Sprite> m_costPlate;
    Ref<TextMesh> m_cost;
    Ref<ShadowProjector> m_shadow;
    Ref<BoosterCardRarityGlow> m_rarityGlow;
    Ref<SceneObject> m_mirror; // shown only by the card "mirror"
    Ref<ParticleSystem> m_dissolveSystem;
    Color m_rareFire, m_epicFire; // on the frame of a card that burns

    Ref<BoosterCard> m_card;
    float m_time = 0; // for the light on the frame
    Tween m_flash;
    PUBLISH(BoosterCardEffects, Component, m_parts, m_frame, m_costPlate, m_cost, m_shadow, m_rarityGlow, m_mirror,
            m_dissolveSystem, m_rareFire, m_epicFire)
};
