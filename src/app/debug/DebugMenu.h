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

// The menu for testers, which can put the player at any point of the game's progress. In production builds it can't be
// opened, and the preferences that it sets are ignored.
class DebugMenu : public Component {
protected:
    void OnStart() override;
    void OnEnable() override;

private:
    using Action = std::function<void()>;

    void AddPlayerRows();
    void AddMoneyAndCardRows();
    void AddChallengeAndTournamentRows();
    void AddRowsThatOpenViews();

    // Adds a row that runs `action` when it is clicked.
    SceneObject& AddRow(std::string_view title, Action action);
    // Adds a row that switches a preference on and off.
    void AddToggleRow(std::string_view title, std::string_view preference);
    // `action` gets the number in the field at the top. Without a number, or with -1, a click does nothing.
    void AddNumberRow(std::string_view title, std::function<void(int32_t)> action);
    static void Close();
    static void CloseAndOpen(ViewController& view);

    void SetLevel(int32_t level);
    void ResetTutorial();
    void RemoveUser();
    void SellAllBoosters();
    void ResetStarterPack();
    enum class LastMatch { Won, Lost };
    void SetTournament(int32_t wins, int32_t losses, LastMatch lastMatch);

    Ref<TextInputTW> m_number; // the field for `AddNumberRow`
    Ref<ScrollRectWithBounce> m_list;
    Ref<SceneObject> m_content;
    Ref<SceneObject> m_rowTemplate;
    Ref<TextMesh> m_freeAdsEnds; // until when the player sees no ads
    Ref<ViewController> m_changeUsernameView;
    Ref<ViewController> m_changePasswordView;
    Ref<ViewController> m_loginView;
    Ref<ViewController> m_preGameView;
    Ref<SceneObject> m_testObjectsTemplate; // holds components that test sounds, the frame rate and a tile back

    Ref<SceneObject> m_testObjects; // empty unless the test objects are shown
    PUBLISH(DebugMenu, Component, m_number, m_list, m_content, m_rowTemplate, m_freeAdsEnds, m_changeUsernameView,
            m_changePasswordView, m_loginView, m_preGameView, m_testObjectsTemplate)
};
