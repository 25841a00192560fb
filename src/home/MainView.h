#pragma once

#include "menus/LockablePage.h"
#include "platform/objects/Component.h"
#include "platform/objects/Math.h"
#include "services/boosters/BoosterHelper.h"

#include <string>
#include <vector>

class BoosterSelectionView;
class ClickableItem;
class PlayButtonDoors;
class ProfileImage;
class SlicedSprite;
class SpriteAlignToText;
class TextMesh;
class ViewController;
struct TarnwickUser;

// The home page: shows the player's name and picture, and has the button that starts a match.
class MainView : public Component, public LockablePage {
public:
    bool IsLookingForOpponent() const;
    bool IsPageLocked() const override { return IsLookingForOpponent(); }

protected:
    void OnStart() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnUpdate() override;

private:
    void OnPlayClicked();
    void StartMatch();
    void ChooseCards();
    void OnSelectionClosed(BoosterSelectType selectType);
    void ShowContent(bool visible);
    void OnLogin(TarnwickUser& user);
    void ShowPlayer();
    void ShowNameAndLevel();

    void Open(const Ref<ViewController>& view);
    void OpenRanking();
    void Layout();

    std::vector<Ref<SceneObject>> m_mainContent; // hidden while the player chooses cards
    Ref<PlayButtonDoors> m_playButton;
    Ref<BoosterSelectionView> m_boosterSelectionView;
    Ref<ClickableItem> m_settingsButton;
    Ref<ClickableItem> m_inboxButton;
    Ref<ClickableItem> m_challengesButton;
    Ref<ClickableItem> m_achievementButton; // opens the leagues
    Ref<ClickableItem> m_statsButton;
    Ref<ClickableItem> m_profileButton;
    Ref<TextMesh> m_name;
    Ref<TextMesh> m_levelText;           // may be missing: the top bar shows the level, too
    Ref<SpriteAlignToText> m_alignLevel; // may be missing
    Ref<ProfileImage> m_profileImage;
    Ref<ViewController> m_preGameView;
    Ref<ViewController> m_settingsView;
    // These views may be missing. Their buttons then say that the view is still to come.
    Ref<ViewController> m_inboxView;
    Ref<ViewController> m_challengesView;
    Ref<ViewController> m_rankView;
    Ref<ViewController> m_statsView;
    Ref<ViewController> m_profileView;
    std::string m_nameTagColorCode = "^C6EC2D2FF"; // colours the number behind the name

    // The upper part of the page keeps its distance to the top bar, whatever the size of the window.
    Ref<Transform> m_alignTransform;
    Ref<Transform> m_alignTopContentTo;
    float m_alignTopContentOffset = 50;
    Ref<SlicedSprite> m_backgroundToExpand; // reaches up to `m_topContentAnchor`
    Ref<Transform> m_topContentAnchor;
    std::vector<Ref<Transform>> transformsToOffset; // the parts below
    std::vector<float> offsetAlpha;       // the share of the upper part's movement by which each part below moves down
    std::vector<float> m_authoredHeights; // y of the parts below, in the template
    float m_layoutHeight = 0;             // where the top bar's edge was at the last layout
    RunningSequence m_hiding;             // of the main content
    PUBLISH(MainView, Component, m_mainContent, m_playButton, m_boosterSelectionView, m_settingsButton, m_inboxButton,
            m_challengesButton, m_achievementButton, m_statsButton, m_profileButton, m_name, m_levelText, m_alignLevel,
            m_profileImage, m_preGameView, m_settingsView, m_inboxView, m_challengesView, m_rankView, m_statsView,
            m_profileView, m_nameTagColorCode, m_alignTransform, m_alignTopContentTo, m_alignTopContentOffset,
            m_backgroundToExpand, m_topContentAnchor, transformsToOffset, offsetAlpha)
};
