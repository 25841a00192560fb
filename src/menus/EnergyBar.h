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

// Shows the player's energy: in the top bar, where the hand is chosen, and above the popup that sells energy. While it
// is shown, it also gives the player the energy that comes back over time.
class EnergyBar : public Component {
public:
    // True: the bar shows the energy that the player has. False, while the player pays for a hand: it shows the energy
    // that will be left.
    bool m_countBoosters = true;

    // Shows the current energy, or that it is unlimited, without animation.
    void Setup();
    // Animates the bar to the player's current energy. Times are in seconds. `currentBoosterCost` is the cost of the
    // hand that is being chosen; below 0, that of the classic hand.
    void UpdateCurrentEnergy(float delay = 0, float duration = 0.4f, int currentBoosterCost = -1);
    // Whether the bar marks the part that the chosen hand will cost. Seen after the next `UpdateCurrentEnergy`.
    void SetBoosterViewVisible(bool visible) { m_boosterViewVisible = visible; }

    // Call this before giving the player energy that is to arrive as flying bolts. The bar then ignores updates until
    // `AnimateEnergyParticles` or `FadeToDefault` is called.
    void AwaitBolts() { m_awaitsBolts = true; }
    // Lets bolts fly from one position in the world to another. `baseDuration`: seconds for a flight as long as the
    // screen is high.
    void AnimateEnergyParticles(Vector3 fromPosition, Vector3 toPosition, int amount, float baseDuration);
    Transform& GetBoltTransform() const { return *m_boltTransform; }

    // Enlarges the bar, draws it above popups, and moves it down a little.
    void FadeToPopup();
    // The same, but moves the bar to `position` in the world, and keeps it there even if the window is resized.
    void FadeToPopup(Vector3 position);
    // Moves the bar back to its place in the top bar.
    void FadeToDefault();

    // How far the bar is filled: from 0 to 1, despite the name.
    float GetPercentFilled() const { return m_percentFilled; }
    // Where in the bar, from 0 to 1, the part begins that the chosen hand will cost.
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
    void UpdateUnlimitedEnergy();
    void UpdateRegeneration();
    void PlaceSparks();
    void SetClockVisible(bool visible);
    Sequence AnimateTimeRefillGlow();
    void EnlargeAbovePopups();
    Sequence DelayedFadeToDefault();

    Ref<TextMesh> m_energyIndicator;
    Ref<SlicedSprite> m_energySlicedBar;
    Ref<ParticleSystem> m_energyUsedEnergyParticleSystem; // sparks over the part that the hand will cost
    Ref<SlicedSprite> m_energyUsed;                       // invisible; the area of the sparks
    Ref<Transform> m_moveTransform;                       // everything that moves to a popup
    Ref<Transform> m_boltTransform;
    Ref<Sprite> m_icon;
    std::string m_unlimitedEnergySmallIcon = "icon_8hUnlimited";
    std::string m_unlimitedEnergyBigIcon = "icon_48hUnlimited";
    std::string m_energyIcon = "energy";
    Ref<SceneObject> m_unlimitedEnergyBar;    // shown instead of `m_energySlicedBar`
    Ref<AnimationActivator> m_clockActivater; // of the clock that is shown while energy comes back
    Ref<ShowToolTip> m_tooltip;
    Ref<SceneObject> m_energyTemplate; // a bolt that flies
    float m_maxOnBar = 600;            // width of the full bar
    float m_popupScale = 1.2f;         // above a popup
    float m_fromXPos = -20;            // where the light starts that runs along the filled part
    float m_toXPos = 60;               // where the light ends, measured from the end of the filled part
    float m_fromGlowWidth = 0.003f;    // a smaller value makes the light wider
    float m_toGlowWidth = 0.0002f;
    Color m_fromGlowColor = Color::Hex(0x000000);
    Color m_toGlowColor = Color::Hex(0xFFFFFF);

    Tween m_barTweener;  // changes `m_animatedFill`
    Tween m_barTweener2; // changes `m_percentFilled`
    Tween m_toPopup;
    RunningSequence m_toDefault;
    std::optional<Vector3> m_popupPosition; // set while the bar is at this position, or on its way there
    float m_animatedFill = 0;               // see `GetAnimatedFill`
    float m_percentFilled = 0;
    float m_prevAnimatedFill = -1;  // `m_animatedFill` when the sparks were last placed
    float m_prevPercentFilled = -1; // `m_percentFilled` at that time
    float m_updateTimer = 0;        // seconds until the tooltip and the energy are updated
    bool m_boosterViewVisible = false;
    bool m_unlimitedEnergyVisible = false;
    bool m_clockVisible = false;
    bool m_awaitsBolts = false; // see `AwaitBolts`
    PUBLISH(EnergyBar, Component, m_energyIndicator, m_energySlicedBar, m_energyUsedEnergyParticleSystem, m_energyUsed,
            m_moveTransform, m_boltTransform, m_icon, m_unlimitedEnergySmallIcon, m_unlimitedEnergyBigIcon,
            m_energyIcon, m_unlimitedEnergyBar, m_clockActivater, m_tooltip, m_energyTemplate, m_maxOnBar, m_popupScale,
            m_fromXPos, m_toXPos, m_fromGlowWidth, m_toGlowWidth, m_fromGlowColor, m_toGlowColor)
};
