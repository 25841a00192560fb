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

// The tournaments' page: the list of those that can be entered or, while the player is in one, their run. After a match
// of the run, and when something waits to be claimed, the menus begin here.
class TournamentView : public Component {
protected:
    void OnWake() override;
    void OnStart() override;
    void OnEnable() override;
    void OnUpdate() override;

private:
    // ---- TournamentView.cpp: what is shown ----

    void Begin();
    void OnShown();
    void SetUpTournamentViews(bool animate);
    void CommerceDetailsReadEvent();
    void ShowLock(bool isLocked);
    void ShowRun(bool show, bool animate);
    TournamentActiveView& GetRunPanel();
    void CreateOverviewList();
    void DestroyOverViewList();
    bool IsListOutdated() const;
    void TournamentEnded(const Tournament& tournament);
    void OnBackClicked();
    void OnBackPressed();
    // Those that the configuration offers this player, the latest first.
    static TournamentMethods::Tournaments GetActiveTournaments();

    // ---- TournamentViewRun.cpp: what the player does ----

    void OnEnterTournamentClicked(const TournamentTier& tier);
    void EnterTournament(const TournamentTier& tier);
    void OnTournamentPlay();
    void BoosterSelectionViewClosed(BoosterSelectType type);
    void OnTournamentClaim(SceneObject& chest);
    void OnTournamentClaimOneTime(SceneObject& chest, TournamentRewards& rewards);
    void OnClaimFinished();
    void RebuildViews();
    // What earlier versions of the game have left.
    static void MigrateOldData();
    // Counts a match as lost if it has begun and never ended.
    static void SetTournamentGameLostIfActiveGame();

    Ref<SceneObject> m_runningCard; // templates
    Ref<SceneObject> m_upcomingCard;
    Ref<SceneObject> m_tournamentActiveView;
    Ref<SceneObject> m_lockedNotice;
    Ref<ScrollRectWithBounce> m_scrollView;
    Ref<SceneObject> m_summaryTransform;
    Ref<BoosterSelectionView> m_boosterSelectionView;
    Ref<TournamentRewardPopup> m_rewardPopup;
    float m_paddingBetweenCells = 10;
    float m_headerHeight = 0;

    // What the list depends on: the run, whether each tournament has started, and whether each tier is free of charge.
    using Listed = std::vector<std::pair<std::string, bool>>;
    static Listed GetListed(const TournamentMethods::Tournaments& tournaments);

    bool m_hasRunChanged = false; // since it was shown
    Ref<TournamentActiveView> m_activeTournamentView;
    std::vector<Ref<TournamentSummaryCell>> summaryList;
    Listed m_listed;
    bool m_instantiated = false; // the list has been built
    Ref<SceneObject> lockedContent;
    PUBLISH(TournamentView, Component, m_runningCard, m_upcomingCard, m_tournamentActiveView, m_lockedNotice,
            m_scrollView, m_summaryTransform, m_boosterSelectionView, m_rewardPopup, m_paddingBetweenCells,
            m_headerHeight)
};
