/*
 * Plays the reward popup from the arrival of the closed box to the rewards' flight into the top
 * bar. The box flies in, then shakes while `m_waitingForServer` is set. Rewards are added
 * inactive, and opening is held back until the landing time noted at the start. Opening clears the
 * flag, swaps the picture and fans out what `m_rewards` holds by then. Hiding leaves that list
 * filled, so it has to be cleared before the next round of rewards.
 */
#include "menus/DailyRewardView.h"

#include "menus/DailyRewardItem.h"
#include "menus/EnergyBar.h"
#include "menus/TopBar.h"
#include "platform/drawing/Sprite.h"
#include "platform/motion/Tweens.h"
#include "platform/objects/SceneObject.h"
#include "platform/objects/Time.h"
#include "platform/sound/Audio.h"
#include "ui/activators/SceneObjectExtensions.h"
#include "ui/navigation/ViewController.h"

#include <algorithm>
#include <cmath>
#include <numbers>

REGISTER_COMPONENT(DailyRewardView)

using SceneObjectExtensions::CustomActivate;

namespace {

constexpr float FlightTime = 0.5f; // seconds until the box lies in the middle

} // namespace

void DailyRewardView::AnimateRewardBoxShow(const SceneObject& rewardBox)
{
    Transform& box = m_rewardBox->GetTransform();
    // `Hide` may still be shrinking the box from the last time; that tween would pull against the
    // scale set below.
    KillTweens(m_rewardBox->GetObject());
    m_rewardBox->SetSprite("daily_reward_icon_closed");
    m_opened->SetActive(false);            // the hint below the open box
    CustomActivate(*m_surroundings, true); // the title, and the light behind the box
    const Vector3 from = rewardBox.GetTransform().GetPosition();
    box.SetLocalRotation(Quaternion(1, 0, 0, 0));
    // Only x and y are taken over: the box starts at its own depth.
    box.SetPosition({from.x, from.y, box.GetPosition().z});
    box.SetLocalScale(rewardBox.GetTransform().GetLocalScale());
    Audio::Post("SHOW_DAILY_REWARD_BOX");
    ScaleTo(box, 1, FlightTime);
    // Both values are set before the flight ends, because `OpenOnceLanded` may be called during it
    // and `Shake` reads the flag after it.
    m_waitingForServer = true;
    m_landingTime = Time::Now() + FlightTime;
    MoveLocalTo(box, {0, 0, 0}, FlightTime).OnComplete(this, [this] { StartSequence(Shake()); });
}

Sequence DailyRewardView::Shake()
{
    constexpr float Duration = 0.5f, Distance = 20, Degrees = 20;

    Transform& box = m_rewardBox->GetTransform();
    co_await Seconds(0.25);
    // The flag is read between shakes only, so a shake of 0.5 s that has begun plays out. If the
    // box is opened right at landing, the flag is cleared during the first wait and no shake
    // starts.
    while (m_waitingForServer) {
        ShakePosition(box, Duration, Distance, {.randomness = 0});
        ShakeRotation(box, Duration, {0, 0, Degrees});
        co_await Seconds(0.75);
    }
}

void DailyRewardView::OpenOnceLanded()
{
    // Called 0.2 s into the flight, this waits the other 0.3 s; after the landing the difference
    // is negative and becomes 0.
    CallLater(std::max(0.0f, static_cast<float>(m_landingTime - Time::Now())), [this] {
        AnimateRewardBoxOpen();
        Show();
    });
}

void DailyRewardView::AnimateRewardBoxOpen()
{
    Audio::Post("OPEN_DAILY_REWARD_BOX");
    m_waitingForServer = false;
    Transform& box = m_rewardBox->GetTransform();
    // The box is stretched sideways, then upwards, and springs back each time.
    ScaleTo(box, Axis::X, 1.5f, 0.1f).OnComplete(this, [this, &box] {
        // Swapped when the box is at its widest, 0.1 s after the sound.
        m_rewardBox->SetSprite("daily_reward_icon"); // the open box
        m_opened->SetActive(true);
        ScaleTo(box, Axis::X, 1, /*duration=*/1, Ease::OutElastic);
    });
    // The delay equals the time of the sideways stretch, so the height grows just as the width
    // begins to spring back.
    ScaleTo(box, Axis::Y, 1.5f, 0.1f).SetDelay(0.1f).OnComplete(this, [&box] {
        ScaleTo(box, Axis::Y, 1, /*duration=*/1, Ease::OutElastic);
    });
}

void DailyRewardView::AddReward(DailyRewardType type, int amount)
{
    if (type == DailyRewardType::Card) return; // the top bar has no balance of cards
    // Cards have returned above, so the last branch means energy. A new enumerator would end up
    // there too.
    const SceneObject& rewardTemplate = type == DailyRewardType::Gems    ? *m_gemTemplate
                                        : type == DailyRewardType::Coins ? *m_coinTemplate
                                                                         : *m_energyTemplate;
    SceneObject& reward = SceneObject::Instantiate(rewardTemplate, &m_rewardContainer->GetObject());
    // Stays inactive until `Show` activates it with its own delay.
    reward.SetActive(false);
    m_rewards.emplace_back(reward.GetComponent<DailyRewardItem>());
    m_rewards.back()->Set(type, amount);
}

// Lets the rewards fan out of the open box.
void DailyRewardView::Show()
{
    // 108 degrees in radians, centred on straight up. With three rewards and a radius of 100, they
    // end at about (-81, 59), (0, 100) and (81, 59); a single one goes straight up.
    constexpr float FanAngle = 0.6f * std::numbers::pi_v<float>;
    // Counted from the start of the fan. With a delay of 0.2 s between rewards, the fifth starts
    // at 0.8 s and arrives at 1 s.
    constexpr float ClosableAfter = 1; // seconds

    const size_t count = m_rewards.size();
    for (size_t i = 0; i < count; ++i) {
        // from -0.5 for the first reward to 0.5 for the last one
        const float offset = count > 1 ? static_cast<float>(i) / static_cast<float>(count - 1) - 0.5f : 0;
        const float delay = static_cast<float>(i) * m_instanceDelay;
        SceneObject& reward = m_rewards[i]->GetObject();
        CustomActivate(reward, true, delay);
        MoveLocalTo(reward.GetTransform(),
                    Vector3(std::sin(offset * FanAngle), std::cos(offset * FanAngle), 0) * m_radius, 0.2f,
                    Ease::InOutSine)
            .SetDelay(delay);
    }
    // From then on, a tap beside the popup closes it.
    CallLater(ClosableAfter, [this] { GetComponent<ViewController>()->m_shadeDismissal = true; });
}

void DailyRewardView::Hide()
{
    constexpr int MostIcons = 15;
    constexpr float BoltDuration = 2; // seconds for a flight as long as the screen is high

    m_waitingForServer = false; // ends `Shake`
    m_opened->SetActive(false);
    CustomActivate(*m_surroundings, false);
    ScaleTo(m_rewardBox->GetTransform(), 0, 0.25f);
    TopBar* bar = TopBar::Instance(); // null if the scene has none
    for (const Ref<DailyRewardItem>& reward : m_rewards) {
        Audio::Post("DAILY_REWARD_BOX_POP_REWARD");
        ScaleTo(reward->GetTransform(), 0, 0.2f);
        if (!bar) continue;
        const Vector3 from = reward->GetTransform().GetPosition();
        // Limits the icons, not the reward: 40 becomes 15, while 7 stays 7.
        const int amount = std::min(reward->GetAmount(), MostIcons);
        if (reward->GetRewardType() != DailyRewardType::Energy) {
            const bool isCoin = reward->GetRewardType() == DailyRewardType::Coins;
            bar->AnimateCurrencyToTopBar(from, isCoin ? CommerceCurrencyTypes::Coin : CommerceCurrencyTypes::Gem,
                                         amount);
            continue;
        }
        EnergyBar& energy = bar->GetEnergyBar();
        energy.AnimateEnergyParticles(from, energy.GetBoltTransform().GetPosition(), amount, BoltDuration);
        // Has to follow the bolts: starting them ends the bar's wait, during which it ignores
        // updates.
        energy.UpdateCurrentEnergy();
    }
}

void DailyRewardView::ClearRewards()
{
    for (const Ref<DailyRewardItem>& reward : m_rewards)
        if (reward) reward->GetObject().Destroy();
    m_rewards.clear();
}
