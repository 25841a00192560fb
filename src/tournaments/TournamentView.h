#pragma once

#include "platform/objects/Component.h"
#include "services/boosters/BoosterHelper.h"
#include "services/tournaments/TournamentConfig.h"
#include "services/tournaments/TournamentMethods.h"
#include "services/tournaments/TournamentReward.h"

#include <string>
#include <utility>
#include <vector>

class BoosterSelectionView;
class ScrollRectWithBounce;
class TextMesh;
class TournamentActiveView;
class TournamentRewardPopup;
class TournamentSummaryCell;
class ViewController;

// The page of the tournaments. Shows the list of tournaments or, while the player takes part in one, their run: the
// matches that they play in it, up to a certain number of wins or losses. The menus start on this page after such a
// match, and when the run has a prize to claim.
class TournamentView : public Component {
protected:
    void OnWake() override;
    void OnStart() override;
    void OnEnable() override;
    void OnUpdate() override;

private:
    // ---- TournamentView.cpp: showing the list or the run ----

    void OnPlayerLoaded();
    void OnShown(); // called once, if the menus start on this page
    // Shows what is right for the player: their run or the list. With `animate`, the run is shown as it was before the
    // last match, so that its result can be animated.
    void SetUpTournamentViews(bool animate = false);
    void CommerceDetailsReadEvent(); // called when the catalogue of products has come, which the prizes need
    void UpdateLockedNotice(bool isLocked);
    void ShowRun(bool animate);
    void ShowList();
    TournamentActiveView& GetRunPanel(); // creates it at the first call
    void CreateOverviewList();
    void DestroyOverViewList();
    bool IsListOutdated() const;
    // Called when a countdown in the list has run out: to the tournament's end, or to its beginning.
    void TournamentEnded(const Tournament& tournament);
    void OnBackClicked(); // the button on the screen
    void OnBackPressed(); // the back key
    // The tournaments to list for this player: first the tutorial, if it is still due, then the others, the latest
    // first.
    static TournamentMethods::Tournaments GetActiveTournaments();

    // ---- TournamentViewRun.cpp: entering, playing, claiming ----

    void OnEnterTournamentClicked(const TournamentTier& tier);
    void EnterTournament(const TournamentTier& tier);
    void OnTournamentPlay();
    void BoosterSelectionViewClosed(BoosterSelectType type);
    void OnTournamentClaim(SceneObject& chest);
    void OnTournamentClaimOneTime(SceneObject& chest, TournamentRewards& rewards);
    void OnClaimFinished();
    void RebuildViews();
    // Converts a run that an earlier version of the game has stored.
    static void MigrateOldData();
    // Counts a match that was open when the game was closed: as lost, unless the player had already won it.
    static void SetTournamentGameLostIfActiveGame();

    // Templates.
    Ref<SceneObject> m_runningCard;
    Ref<SceneObject> m_upcomingCard;
    Ref<SceneObject> m_tournamentActiveView;
    Ref<SceneObject> m_lockedNotice;

    Ref<ScrollRectWithBounce> m_scrollView;
    Ref<SceneObject> m_summaryTransform; // the parent of the cards in the list
    Ref<BoosterSelectionView> m_boosterSelectionView;
    Ref<TournamentRewardPopup> m_rewardPopup;
    float m_paddingBetweenCells = 10;
    float m_headerHeight = 0; // above the first card

    // What the list depends on: the tier of the player's run, and whether there is a run; each tournament, and whether
    // it has begun; each tier, and whether it is free to enter. Once any of this differs from `m_shownListState`, the
    // list is outdated.
    using ListState = std::vector<std::pair<std::string, bool>>;
    static ListState GetListState(const TournamentMethods::Tournaments& tournaments);

    bool m_hasRunChanged = false;                     // since the run was last shown
    Ref<TournamentActiveView> m_activeTournamentView; // the panel with the run; null until it is first needed
    std::vector<Ref<TournamentSummaryCell>> summaryList;
    ListState m_shownListState;
    bool m_instantiated = false;    // whether the list has been built
    Ref<SceneObject> lockedContent; // the shown copy of `m_lockedNotice`
    PUBLISH(TournamentView, Component, m_runningCard, m_upcomingCard, m_tournamentActiveView, m_lockedNotice,
            m_scrollView, m_summaryTransform, m_boosterSelectionView, m_rewardPopup, m_paddingBetweenCells,
            m_headerHeight)
};
