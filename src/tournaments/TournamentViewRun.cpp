#include "collection/BoosterSelectionView.h"
#include "menus/MenuScroller.h"
#include "menus/OutOfCurrencyPopup.h"
#include "platform/device/Device.h"
#include "platform/log/Debug.h"
#include "platform/objects/SceneObject.h"
#include "platform/sound/Audio.h"
#include "services/analytics/AnalyticsManager.h"
#include "services/commerce/Purchases.h"
#include "services/player/MatchStakes.h"
#include "services/player/UserMethods.h"
#include "services/tournaments/TournamentHelper.h"
#include "tournaments/TournamentActiveView.h"
#include "tournaments/TournamentRewardPopup.h"
#include "tournaments/TournamentView.h"
#include "ui/activators/SceneObjectExtensions.h"
#include "ui/alerts/Alert.h"
#include "ui/navigation/NavigationManager.h"
#include "ui/scrolling/ScrollRectWithBounce.h"
#include "ui/texts/Text.h"

#include <algorithm>

using SceneObjectExtensions::CustomActivate;

namespace {

constexpr float NoDelay = 0;                                 // otherwise the activator's own delay counts
constexpr const char* TierOfMigratedRuns = "old_tournament"; // in the tournaments' configuration

} // namespace

// ---- entering a tournament ----

void TournamentView::OnEnterTournamentClicked(const TournamentTier& tier)
{
    Debug::Log("tournament view click 1");
    const bool isDragged = m_scrollView->IsActiveAndEnabled() && m_scrollView->HasBeenScolling();
    if (MenuScroller::Instance()->IsScolling() || isDragged) return;
    Debug::Log("tournament view click 2");
    if (TournamentHelper::IsTournamentTierActive(tier)) { // returns to the player's run
        TournamentActiveView& panel = GetRunPanel();
        CustomActivate(m_scrollView->GetObject(), false);
        CustomActivate(panel.GetObject(), true);
        panel.SetupView();
    } else if (GetComponent<ViewController>()->IsDoubleClickPending()) {
        return; // the second click mustn't enter another tournament, and pay for it
    } else if (TournamentHelper::GetActiveTournamentTier()) {
        Alert::Instance()->ShowSimpleError(Text("ui.tournaments.tournament_already_active.title"),
                                           Text("ui.tournaments.tournament_already_active.body"));
    } else if (TournamentHelper::IsEntryFree(tier)) {
        EnterTournament(tier);
    } else if (const auto fee = CommerceMethods::GetProductWithName(tier.entryFeeProduct);
               fee && !fee->prices.empty()) {
        const CommercePrice& price = fee->prices.front();
        if (!Purchases::CanAfford(price, /*count=*/1))
            return OutOfCurrencyPopup::Instance()->Explain(Purchases::Answer::TooLittleMoney, price.currency);
        EnterTournament(tier); // doesn't wait for the payment
        TournamentMethods::PayFee(*fee);
    }
}

void TournamentView::EnterTournament(const TournamentTier& tier)
{
    TournamentActiveView& panel = GetRunPanel();
    TournamentMethods::EnterTournament(tier);
    DestroyOverViewList();
    CustomActivate(m_scrollView->GetObject(), false);
    CustomActivate(panel.GetObject(), true);
    panel.SetupView();
}

// ---- playing a match ----

void TournamentView::OnTournamentPlay()
{
    constexpr float PanelDelay = 0.4f;

    if (MenuScroller::Instance()->IsScolling()) return;
    if (!Device::Current().IsNetworkReachable())
        return Alert::Instance()->ShowSimpleError(Text("alert.match_making.bad_connection.title"),
                                                  Text("alert.match_making.bad_connection.description"),
                                                  /*shadeDismissal=*/false);
    CustomActivate(m_activeTournamentView->GetObject(), false, NoDelay);
    MenuScroller::Instance()->SetInteractionEnabled(false);      // until the panel for choosing cards is closed
    m_boosterSelectionView->Show(BoosterSelectType::Tournament); // only prepares the panel
    CustomActivate(m_boosterSelectionView->GetObject(), true, PanelDelay);
    Audio::Post("TOURNAMENT_PLAY_BUTTON");
}

void TournamentView::BoosterSelectionViewClosed(BoosterSelectType type)
{
    if (type != BoosterSelectType::Tournament || !m_activeTournamentView) return;
    if (!TournamentHelper::IsTournamentActive()) return RebuildViews();
    CustomActivate(m_activeTournamentView->GetObject(), true);
    m_activeTournamentView->SetupView();
}

// Counts the last match if the game was closed before its result was shown: as lost, unless the player had already won.
void TournamentView::SetTournamentGameLostIfActiveGame()
{
    const auto match = MatchStakes::GetTournamentMatch();
    if (match == TournamentMatch::None) return;
    MatchStakes::SetTournamentMatch(TournamentMatch::None);
    MatchStakes::Save();
    if (!TournamentHelper::IsTournamentActive()) return; // the run was claimed on another device
    const bool won = match == TournamentMatch::Won;
    TournamentMethods::m_previousTournamentGameWasWon = won;
    TWUserState& run = UserMethods::PlayerState();
    ++(won ? run.TournamentWins : run.TournamentLosses);
    UserMethods::UpdatePlayerState();
}

// ---- claiming a prize ----

void TournamentView::OnTournamentClaim(SceneObject& chest)
{
    AnalyticsManager::TrackClaimTournament();
    m_rewardPopup->OnRewardComplete.Remove(this, &TournamentView::OnClaimFinished); // of an interrupted claim
    m_rewardPopup->OnRewardComplete.Add(this, &TournamentView::OnClaimFinished);
    m_rewardPopup->Show(chest, /*oneTime=*/false, /*rewards=*/nullptr);
}

void TournamentView::OnTournamentClaimOneTime(SceneObject& chest, TournamentRewards& rewards)
{
    m_rewardPopup->Show(chest, /*oneTime=*/true, &rewards); // the run goes on, so the page stays as it is
}

void TournamentView::OnClaimFinished()
{
    m_rewardPopup->OnRewardComplete.Remove(this, &TournamentView::OnClaimFinished);
    RebuildViews();
}

// Shows the list of tournaments or, if the player's run goes on, the run.
void TournamentView::RebuildViews()
{
    m_hasRunChanged = false;
    if (m_activeTournamentView) m_activeTournamentView->ClearView();
    DestroyOverViewList();
    SetUpTournamentViews();
}

// The run has changed if the backend has refused a fee, a prize or a recharged card. The page shows the change as soon
// as it is on top. Before that, the change could interrupt a prize that is being shown, or the search for an opponent.
void TournamentView::OnUpdate()
{
    const NavigationManager& navigation = *NavigationManager::Instance();
    const bool isOnTop =
        !navigation.IsRunningViewAction() && navigation.CurrentView() == GetComponent<ViewController>();
    if (!m_hasRunChanged || !isOnTop) return;
    if (!m_boosterSelectionView->GetObject().IsActive())
        RebuildViews();
    else if (!TournamentHelper::IsTournamentActive())
        m_boosterSelectionView->Leave(); // calls `BoosterSelectionViewClosed`, which rebuilds the page
}

// Converts a run that an earlier version of the game has stored.
void TournamentView::MigrateOldData()
{
    TWUserState& state = UserMethods::PlayerState();
    if (const auto old = TournamentMethods::GetCachedTournament()) {
        if (old->isTournamentActive) {
            state.ActiveTournamentTier = TierOfMigratedRuns;
            state.TournamentLosses = old->m_losses;
            state.TournamentWins = old->m_wins;
            state.TournamentUUID = old->m_UUID;
            state.FreeTournamentUsed = true;
            state.TournamentBoosterUsages.clear();
            for (const TournamentBoosterState& card : old->m_boosterUseStates)
                if (card.m_used && std::ranges::find(state.TournamentBoosterUsages, card.m_boosterId) ==
                                       state.TournamentBoosterUsages.end())
                    state.TournamentBoosterUsages.push_back(card.m_boosterId);
            UserMethods::UpdatePlayerState();
        }
        TournamentMethods::SaveTournamentData(nullptr); // from now on there is no old run
    }
    // Some versions stored only that there is a run, without its tier.
    if (!state.ActiveTournament || !state.ActiveTournamentTier.empty()) return;
    state.ActiveTournament = false;
    state.ActiveTournamentTier = TierOfMigratedRuns;
    state.FreeTournamentUsed = true;
    UserMethods::UpdatePlayerState();
}
