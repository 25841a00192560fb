#include "menus/EnergyBar.h"

#include "connector/Times.h"
#include "menus/Countdown.h"
#include "menus/FlyingIcons.h"
#include "platform/drawing/ParticleSystem.h"
#include "platform/drawing/SlicedSprite.h"
#include "platform/drawing/TextMesh.h"
#include "platform/motion/Tweens.h"
#include "platform/objects/SceneObject.h"
#include "platform/objects/Time.h"
#include "platform/sound/Audio.h"
#include "services/commerce/EnergyConfigMethods.h"
#include "services/commerce/EnergyMethods.h"
#include "services/player/UserMethods.h"
#include "ui/activators/AnimationActivator.h"
#include "ui/activators/SceneObjectExtensions.h"
#include "ui/display/TWUtils.h"
#include "ui/texts/Text.h"
#include "ui/tooltips/ShowToolTip.h"

#include <algorithm>
#include <string>
#include <utility>

REGISTER_COMPONENT(EnergyBar)

namespace {

constexpr float NarrowestFill = 38;
constexpr float Height = 34;

float PartOfFull(int energy)
{
    return std::clamp(static_cast<float>(energy) / static_cast<float>(EnergyConfigMethods::GetMaxEnergy()), 0.0f, 1.0f);
}

} // namespace

// The bar is filled from 0 to `m_percentFilled`. The end of the filled part, from `m_animatedFill` on, is marked: it
// is the cost of the hand that the player is choosing. 1 is the full bar.

void EnergyBar::OnEnable()
{
    m_clockVisible = m_clockActivater->GetObject().IsActive();
    EnergyMethods::OnEnergyChanged().Add(this, &EnergyBar::OnEnergyChanged);
    StartSequence(AnimateTimeRefillGlow());
}

void EnergyBar::OnDisable() { EnergyMethods::OnEnergyChanged().Remove(this, &EnergyBar::OnEnergyChanged); }

void EnergyBar::OnEnergyChanged()
{
    if (UserMethods::PlayerState().HasUserUnlimitedEnergy() != m_unlimitedEnergyVisible) Setup();
    UpdateCurrentEnergy();
}

void EnergyBar::Setup()
{
    const TWUserState& state = UserMethods::PlayerState();
    m_unlimitedEnergyVisible = state.HasUserUnlimitedEnergy();
    m_unlimitedEnergyBar->SetActive(m_unlimitedEnergyVisible);
    m_energySlicedBar->GetObject().SetActive(!m_unlimitedEnergyVisible);
    m_energyIndicator->GetObject().SetActive(!m_unlimitedEnergyVisible);
    m_updateTimer = 0; // lets the next `OnUpdate` set the tooltip
    if (m_unlimitedEnergyVisible) {
        const bool isSmallProduct = state.UnlimitedEnergyType == 1;
        m_icon->SetSprite(isSmallProduct ? m_unlimitedEnergySmallIcon : m_unlimitedEnergyBigIcon);
        m_icon->GetTransform().SetLocalScale(0.4f); // these pictures are larger than the bolt
        m_clockActivater->GetObject().SetActive(false);
        m_energyUsedEnergyParticleSystem->Stop();
        return;
    }
    m_icon->SetSprite(m_energyIcon);
    m_icon->GetTransform().SetLocalScale(1);
    SetPercentFilled(PartOfFull(state.currentEnergy));
    SetAnimatedFill(m_percentFilled);
    ShowEnergy(state.currentEnergy);
    if (m_percentFilled >= 1) m_clockActivater->GetObject().SetActive(false);
}

void EnergyBar::UpdateCurrentEnergy(float delay, float duration, int currentBoosterCost)
{
    const TWUserState& state = UserMethods::PlayerState();
    // `m_awaitsBolts`: the bar waits for the flying bolts that bring the new energy.
    if (m_awaitsBolts || state.HasUserUnlimitedEnergy()) return;
    const int energy = state.currentEnergy;
    // A negative `currentBoosterCost` stands for the cost of the classic hand.
    const int energyAfterPaying =
        energy - (currentBoosterCost >= 0 ? currentBoosterCost : EnergyMethods::EnergyDrawnForSelection());
    // `m_countBoosters` is false while the player pays for a hand. The bar then shows what will be left.
    const int shown = m_countBoosters ? energy : energyAfterPaying;
    const float fill = PartOfFull(shown);
    ShowEnergy(shown);
    m_barTweener.Kill();
    m_barTweener2.Kill();
    m_barTweener2 = TweenValue(
                        *this, [this] { return m_percentFilled; }, fill, duration,
                        [this](float part) { SetPercentFilled(part); }, Ease::InOutCubic)
                        .SetDelay(delay);
    // Only while the player chooses a hand (`m_boosterViewVisible`), a part of the bar is marked.
    m_barTweener =
        TweenValue(
            *this, [this] { return m_animatedFill; }, m_boosterViewVisible ? PartOfFull(energyAfterPaying) : fill,
            duration, [this](float part) { SetAnimatedFill(part); }, Ease::InOutCubic)
            .SetDelay(delay);
}

void EnergyBar::ShowEnergy(int energy)
{
    m_energyIndicator->SetText(std::to_string(energy) + "/" + std::to_string(EnergyConfigMethods::GetMaxEnergy()));
}

void EnergyBar::SetPercentFilled(float part)
{
    m_percentFilled = std::min(1.0f, part);
    m_energySlicedBar->SetDimensions({std::max(NarrowestFill, m_maxOnBar * m_percentFilled), Height});
}

void EnergyBar::SetAnimatedFill(float part)
{
    m_animatedFill = std::min(1.0f, part);
    m_energySlicedBar->GetMaterial().SetFloat("_XLimit", m_maxOnBar * m_animatedFill);
}

// ---- changes over time ----

void EnergyBar::OnUpdate()
{
    if (!m_unlimitedEnergyVisible) PlaceSparks();
    SetClockVisible(!m_unlimitedEnergyVisible && m_percentFilled < 1 && !m_boosterViewVisible);
    m_updateTimer -= Time::Delta();
    if (m_updateTimer > 0) return;
    if (m_unlimitedEnergyVisible)
        UpdateUnlimitedEnergy();
    else
        UpdateRegeneration();
}

void EnergyBar::UpdateUnlimitedEnergy()
{
    m_updateTimer = 1;
    const int64_t left = UserMethods::PlayerState().UnlimitedEnergyEnds();
    if (left <= 0) return Setup();
    m_tooltip->SetContentText("tooltip.energy_text",
                              Text("ui.shop_unlimited_energy_tooltip.text", UnlimitedEnergyTime(left)));
}

void EnergyBar::UpdateRegeneration()
{
    using namespace Times;

    m_updateTimer = 1;
    // While the player pays for a hand, no time is counted down: the tooltip then says that energy is full, too.
    if (!m_countBoosters || EnergyMethods::IsEnergyFull())
        return m_tooltip->SetContentText("tooltip.energy_text", Text("ui.shop_energy_full.title"));

    // Despite its name, `TimeUntilEnergyFullTimestamp` returns a duration.
    const int64_t left = std::max<int64_t>(0, EnergyMethods::TimeUntilEnergyFullTimestamp() / TicksPerMillisecond);
    const Countdown countdown = Countdown::Of(left);
    m_updateTimer = countdown.refreshIn;
    m_tooltip->SetContentText("tooltip.energy_text", Text("ui.energy_full_in_time.title", countdown.text));

    EnergyMethods::TryRegenerateEnergy();
    UpdateCurrentEnergy(/*delay=*/0.4f, /*duration=*/0.6f);
}

// Places the sparks over the part of the bar that the chosen hand will cost.
void EnergyBar::PlaceSparks()
{
    constexpr float RateOfFullBar = 100; // sparks a second if the hand costs the whole bar

    if (m_prevAnimatedFill == m_animatedFill && m_prevPercentFilled == m_percentFilled) return;
    m_prevAnimatedFill = m_animatedFill;
    m_prevPercentFilled = m_percentFilled;
    const float part = std::max(0.0f, m_percentFilled - m_animatedFill);
    m_energyUsed->SetDimensions({part * m_maxOnBar, Height});
    m_energyUsed->GetTransform().SetLocalPosition({m_animatedFill * m_maxOnBar, 0, 0});
    m_energyUsedEnergyParticleSystem->SetSurface(m_energyUsed.Get());
    m_energyUsedEnergyParticleSystem->SetRate(part * RateOfFullBar);
    if (part > 0 && !m_energyUsedEnergyParticleSystem->IsPlaying()) m_energyUsedEnergyParticleSystem->Play();
}

// The clock beside the bar says that energy is coming back.
void EnergyBar::SetClockVisible(bool visible)
{
    if (m_clockVisible == visible) return;
    m_clockVisible = visible;
    SceneObjectExtensions::CustomActivate(m_clockActivater->GetObject(), visible);
}

// Lets a light run along the filled part again and again while energy comes back.
Sequence EnergyBar::AnimateTimeRefillGlow()
{
    SlicedSprite& bar = *m_energySlicedBar;
    while (true) {
        co_await Seconds(2.5);
        bar.GetMaterial().SetFloat("_GlowXPosition", m_fromXPos);
        bar.GetMaterial().SetFloat("_GlowWidth", m_fromGlowWidth);
        bar.GetMaterial().SetColor("_GlowColor", m_fromGlowColor);
        if (m_percentFilled >= 1 || m_boosterViewVisible) continue;
        MaterialFloatTo(bar, "_GlowXPosition", m_maxOnBar * m_percentFilled + m_toXPos, 2.4f);
        MaterialFloatTo(bar, "_GlowWidth", m_toGlowWidth, 2, Ease::OutCubic);
        MaterialColorTo(bar, "_GlowColor", m_toGlowColor, 2, Ease::OutCubic);
    }
}

void EnergyBar::OnLateUpdate()
{
    // Above a popup, the bar stays where it is even if the top bar moves.
    if (m_popupPosition && !m_toPopup.IsRunning()) m_moveTransform->SetPosition(*m_popupPosition);
    // The shader measures from the left end, wherever the bar is.
    const Transform& bar = m_energySlicedBar->GetTransform();
    m_energySlicedBar->GetMaterial().SetVector("_Place", Vector2(bar.GetPosition().x, bar.GetScale().x));
}

// ---- flying bolts, and the way to a popup and back ----

void EnergyBar::AnimateEnergyParticles(Vector3 fromPosition, Vector3 toPosition, int amount, float baseDuration)
{
    m_awaitsBolts = false;
    Audio::Post("CARD_SWAPED"); // also the sound of flying bolts
    FlyingIcons{.icon = *m_energyTemplate, .amount = amount, .duration = baseDuration, .variation = 0.4f}.Fly(
        GetObject(), fromPosition, toPosition);
}

void EnergyBar::EnlargeAbovePopups()
{
    m_toDefault.Stop(); // the bar may still be on its way back
    KillTweens(*m_moveTransform);
    TWUtils::ChangeObjectsToMainPopupLayer(m_moveTransform->GetObject());
    ScaleTo(*m_moveTransform, m_popupScale, 0.5f, Ease::InCubic);
}

void EnergyBar::FadeToPopup()
{
    EnlargeAbovePopups();
    MoveLocalTo(*m_moveTransform, {0, -90, 0}, 0.5f, Ease::InCubic); // a little below its place in the top bar
}

void EnergyBar::FadeToPopup(Vector3 position)
{
    EnlargeAbovePopups();
    // Never farther away than now: the top bar would cover this bar on its way.
    position.z = std::min(position.z, m_moveTransform->GetPosition().z);
    m_popupPosition = position;
    m_toPopup = MoveTo(*m_moveTransform, position, 0.5f, Ease::InCubic);
}

void EnergyBar::FadeToDefault()
{
    m_popupPosition.reset();
    if (std::exchange(m_awaitsBolts, false)) UpdateCurrentEnergy(); // no bolts will come now
    m_toDefault = StartSequence(DelayedFadeToDefault());
}

// The bar moves back at once. Only its change to the default layer is delayed, until it has arrived.
Sequence EnergyBar::DelayedFadeToDefault()
{
    MoveLocalTo(*m_moveTransform, {0, 0, 0}, 0.5f);
    ScaleTo(*m_moveTransform, 1, 0.5f, Ease::OutCubic);
    co_await Seconds(0.5);
    TWUtils::ChangeObjectsToDefaultLayer(m_moveTransform->GetObject());
}
