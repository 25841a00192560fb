#pragma once

#include "platform/objects/Component.h"

#include <vector>

class DailyRewardItem;
class SceneObject;
class Sprite;
class Transform;
enum class DailyRewardType;

// The box of the reward popup, and the rewards that fan out of it.
class DailyRewardView : public Component {
public:
    // The box flies in from the position of `rewardBox`, then shakes until `OpenOnceLanded` is called.
    void AnimateRewardBoxShow(const SceneObject& rewardBox);
    // Adds a reward to the closed box.
    void AddReward(DailyRewardType type, int amount);
    // Opens the box as soon as it has flown in, and shows the rewards.
    void OpenOnceLanded();
    // Hides the box, and lets the rewards fly into the top bar.
    void Hide();
    void ClearRewards();

private:
    Sequence Shake();
    void AnimateRewardBoxOpen();
    void Show(); // the rewards, which fan out of the box

    Ref<SceneObject> m_gemTemplate;
    Ref<SceneObject> m_coinTemplate;
    Ref<SceneObject> m_energyTemplate;
    Ref<Sprite> m_rewardBox;
    Ref<SceneObject> m_surroundings; // title and light
    Ref<SceneObject> m_opened;       // a hint, visible only once the box is open
    Ref<Transform> m_rewardContainer;
    float m_radius = 100;         // distance from the box to the rewards
    float m_instanceDelay = 0.2f; // seconds between two rewards
    std::vector<Ref<DailyRewardItem>> m_rewards;
    bool m_waitingForServer = false; // meanwhile the box shakes
    double m_landingTime = 0;        // of the box, on the clock of `Time::Now`
    PUBLISH(DailyRewardView, Component, m_gemTemplate, m_coinTemplate, m_energyTemplate, m_rewardBox, m_surroundings,
            m_opened, m_rewardContainer, m_radius, m_instanceDelay)
};
