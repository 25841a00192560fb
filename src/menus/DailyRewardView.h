#pragma once

#include "platform/objects/Component.h"

#include <vector>

class DailyRewardItem;
class SceneObject;
class Sprite;
class Transform;
enum class DailyRewardType;

// The box of the reward popup, and what fans out of it.
class DailyRewardView : public Component {
public:
    // The box flies in from the place of `rewardBox`, then shakes.
    void AnimateRewardBoxShow(const SceneObject& rewardBox);
    void AddReward(DailyRewardType type, int amount);
    // The answer may arrive before the box has landed.
    void OpenOnceLanded();
    // Everything flies to the bars on top.
    void Hide();
    void ClearRewards();

private:
    Sequence Shake();
    void AnimateRewardBoxOpen();
    void Show();

    Ref<SceneObject> m_gemTemplate;
    Ref<SceneObject> m_coinTemplate;
    Ref<SceneObject> m_energyTemplate;
    Ref<Sprite> m_rewardBox;
    Ref<SceneObject> m_surroundings; // title and light
    Ref<SceneObject> m_opened;       // visible only once the box is open
    Ref<Transform> m_rewardContainer;
    float m_radius = 100;
    float m_instanceDelay = 0.2f; // seconds from one to the next
    std::vector<Ref<DailyRewardItem>> m_rewards;
    bool m_waitingForServer = false; // the box shakes
    double m_landsAt = 0;
    PUBLISH(DailyRewardView, Component, m_gemTemplate, m_coinTemplate, m_energyTemplate, m_rewardBox, m_surroundings,
            m_opened, m_rewardContainer, m_radius, m_instanceDelay)
};
