#pragma once

#include "platform/motion/Tween.h"
#include "platform/objects/Component.h"
#include "platform/objects/Math.h"

#include <optional>
#include <string>

class AnimationActivator;
class ParticleSystem;
class SceneObject;
class ShowToolTip;
class SlicedSprite;
class Sprite;
class TextMesh;
class Transform;

// The player's energy: in the top bar, where the hand is chosen, and above the popup that offers more. It also lets
// energy come back while the player looks on.
class EnergyBar : public Component {
public:
    // False while a hand is being paid for: the bar then shows the energy that is left after it.
    bool m_countBoosters = true;

    // Shows the bar, or the sign of unlimited energy, as it is now.
    void Setup();
    // Moves to what the player has now. `currentBoosterCost` below 0: what the classic hand costs.
    void UpdateCurrentEnergy(float delay, float duration, int currentBoosterCost);
    // Whether the part that the hand will cost is marked, from the next update on.
    void SetBoosterViewVisible(bool visible) { m_boosterViewVisible = visible; }

    // Call this before giving energy whose bolts have yet to fly. Until they do, or the bar leaves the popup, updates
    // don't show.
    void AwaitBolts() { m_awaitsBolts = true; }
    // Bolts that fly from one place in the world to another.
    void AnimateEnergyParticles(Vector3 fromPosition, Vector3 toPosition, int amount, float baseDuration);
    Transform& GetBoltTransform() const { return *m_boltTransform; }

    // Moves the bar above a popup, larger, and back. It stays there when the window changes and the top bar moves.
    void FadeToPopup();
    void FadeToPopup(Vector3 position);
    void FadeToDefault();

    // Parts of the full bar: how far it is filled, and where the cost of the hand begins.
    float GetPercentFilled() const { return m_percentFilled; }
    float GetAnimatedFill() const { return m_animatedFill; }

protected:
    void OnEnable() override;
    void OnDisable() override;
    void OnUpdate() override;
    void OnLateUpdate() override;

private:
    void OnEnergyChanged();
    void SetPercentFilled(float part);
    void SetAnimatedFill(float part);
    void ShowEnergy(int energy);
    void UpdateUnlimited();
    void UpdateRefill();
    void PlaceSparks();
    void SetClockVisible(bool visible);
    Sequence AnimateTimeRefillGlow();
    void LiftToPopup();
    Sequence DelayedFadeToDefault();

    Ref<TextMesh> m_energyIndicator;
    Ref<SlicedSprite> m_energySlicedBar;
    Ref<ParticleSystem> m_energyUsedEnergyParticleSystem; // sparks over the part that the hand will cost
    Ref<SlicedSprite> m_energyUsed;                       // invisible; the area of the sparks
    Ref<Transform> m_moveTransform;
    Ref<Transform> m_boltTransform;
    Ref<Sprite> m_icon;
    std::string m_unlimitedEnergySmallIcon = "icon_8hUnlimited";
    std::string m_unlimitedEnergyBigIcon = "icon_48hUnlimited";
    std::string m_energyIcon = "energy";
    Ref<SceneObject> m_unlimitedEnergyBar; // in the place of the fill
    Ref<AnimationActivator> m_clockActivater;
    Ref<ShowToolTip> m_tooltip;
    Ref<SceneObject> m_energyTemplate; // a bolt that flies
    float m_maxOnBar = 600;
    float m_popupScale = 1.2f;      // above a popup
    float m_fromXPos = -20;         // of the light that runs along the fill
    float m_toXPos = 60;            // beyond its end
    float m_fromGlowWidth = 0.003f; // the smaller, the wider
    float m_toGlowWidth = 0.0002f;
    Color m_fromGlowColor = Color::Hex(0x000000);
    Color m_toGlowColor = Color::Hex(0xFFFFFF);

    Tween m_barTweener;
    Tween m_barTweener2;
    Tween m_toPopup;
    RunningSequence m_toDefault;
    std::optional<Vector3> m_popupPlace; // set while the bar is there, or on its way there
    float m_animatedFill = 0;
    float m_percentFilled = 0;
    float m_prevAnimatedFill = -1;
    float m_prevPercentFilled = -1;
    float m_updateTimer = 0; // seconds until the next update
    bool m_boosterViewVisible = false;
    bool m_unlimitedEnergyVisible = false;
    bool m_clockVisible = false;
    bool m_awaitsBolts = false;
    PUBLISH(EnergyBar, Component, m_energyIndicator, m_energySlicedBar, m_energyUsedEnergyParticleSystem, m_energyUsed,
            m_moveTransform, m_boltTransform, m_icon, m_unlimitedEnergySmallIcon, m_unlimitedEnergyBigIcon,
            m_energyIcon, m_unlimitedEnergyBar, m_clockActivater, m_tooltip, m_energyTemplate, m_maxOnBar, m_popupScale,
            m_fromXPos, m_toXPos, m_fromGlowWidth, m_toGlowWidth, m_fromGlowColor, m_toGlowColor)
};
