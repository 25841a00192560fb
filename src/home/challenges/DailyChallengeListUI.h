#pragma once

#include "platform/objects/Component.h"

#include <vector>

class DailyChallengeUI;
class SceneObject;
class ViewController;

// The tasks of the day, each in its place; new players have just their first one.
class DailyChallengeListUI : public Component {
public:
    void UpdateUI();

protected:
    void OnStart() override;
    void OnEnable() override;

private:
    Ref<ViewController> m_viewController;
    Ref<SceneObject> m_tutorialContent;
    Ref<DailyChallengeUI> m_tutorialDailyChallengeUI;
    std::vector<Ref<DailyChallengeUI>> m_dailyChallengeUIs;
    PUBLISH(DailyChallengeListUI, Component, m_viewController, m_tutorialContent, m_tutorialDailyChallengeUI,
            m_dailyChallengeUIs)
};
