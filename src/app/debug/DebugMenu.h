#pragma once

#include "platform/objects/Component.h"

#include <functional>
#include <string>
#include <string_view>
#include <vector>

class PreGameView;
class ScrollRectWithBounce;
class TextInputTW;
class TextMesh;
class ViewController;

// For testers: puts the player anywhere in the game's progress. Production builds have no way here, and ignore the
// preferences that it sets.
class DebugMenu : public Component {
protected:
    void OnStart() override;
    void OnEnable() override;

private:
    using Action = std::function<void()>;

    void AddPlayer();
    void AddMoneyAndCards();
    void AddChallengesAndTournaments();
    void AddViews();

    SceneObject& AddRow(std::string_view title, Action action);
    void AddToggle(std::string_view title, std::string_view preference);
    // `action` gets the number in the field at the top. Without a number there, a click does nothing.
    void AddNumber(std::string_view title, std::function<void(int32_t)> action);
    void Leave(const Ref<ViewController>& next) const;

    void SetLevel(int32_t level);
    void ResetTutorial();
    void RemoveUser();
    void SellAllBoosters();
    void ResetStarterPack();
    void SetTournament(int32_t wins, int32_t losses, bool won);

    Ref<TextInputTW> m_number;
    Ref<ScrollRectWithBounce> m_list;
    Ref<SceneObject> m_content;
    Ref<SceneObject> m_rowTemplate;
    Ref<TextMesh> m_freeAdsEnds;
    Ref<ViewController> m_changeUsernameView;
    Ref<ViewController> m_changePasswordView;
    Ref<ViewController> m_loginView;
    Ref<ViewController> m_preGameView;
    Ref<SceneObject> m_testObjectsTemplate;

    Ref<SceneObject> m_testObjects; // while they are shown
    PUBLISH(DebugMenu, Component, m_number, m_list, m_content, m_rowTemplate, m_freeAdsEnds, m_changeUsernameView,
            m_changePasswordView, m_loginView, m_preGameView, m_testObjectsTemplate)
};
