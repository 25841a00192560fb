#pragma once

#include "platform/objects/Component.h"

#include <vector>

class DailyChallengeUI;
class SceneObject;
class ViewController;

// The list of the daily challenges. New players have only a first one.
class DailyChallengeListUI : public Component {
public:
    // Also begins a challenge in each entry where the next one is due.
    void UpdateUI();

protected:
    void OnStart() override;
    void OnEnable() override;

private:
    Ref<ViewController> m_viewController;
    Ref<SceneObject> m_tutorialContent; // shown instead of the list to new players
    Ref<DailyChallengeUI> m_tutorialDailyChallengeUI;
    std::vector<Ref<DailyChallengeUI>> m_dailyChallengeUIs;
    PUBLISH(DailyChallengeListUI, Component, m_viewController, m_tutorialContent, m_tutorialDailyChallengeUI,
            m_dailyChallengeUIs)
};
