#include "tournaments/TournamentView.h"

#include "collection/BoosterSelectionView.h"
#include "matchscreen/widgets/AdFadeout.h"
#include "menus/MenuScroller.h"
#include "platform/drawing/TextMesh.h"
#include "platform/objects/SceneObject.h"
#include "services/RtpHost.h"
#include "services/commerce/CommerceMethods.h"
#include "services/player/TarnwickUser.h"
#include "services/player/UserMethods.h"
#include "services/settings/GameConfigMethods.h"
#include "services/tournaments/TournamentHelper.h"
#include "tournaments/TournamentActiveView.h"
#include "tournaments/TournamentSummaryCell.h"
#include "ui/navigation/NavigationManager.h"
#include "ui/scrolling/ScrollRectWithBounce.h"
#include "ui/texts/LanguageProvider.h"
#include "ui/texts/Text.h"

#include <algorithm>
#include <functional>
#include <map>

REGISTER_COMPONENT(TournamentView)

namespace {

// Indices of pages in `MenuScroller`.
constexpr int HomePage = 2;
constexpr int TournamentsPage = 4;

constexpr int HandSize = 3; // how many cards a player takes into a match

// A run doesn't count if the configuration no longer has its tier: then the player may enter another tournament.
bool HasRun() { return TournamentHelper::GetActiveTournamentTier() != nullptr; }

bool PlayerTakesPartIn(const Tournament& tournament)
{
    return std::ranges::any_of(tournament.tournamentTiers, TournamentHelper::IsTournamentTierActive);
}

bool HasSomethingToClaim()
{
    const auto tournament = TournamentHelper::GetActiveTournament();
    return tournament &&
           (TournamentHelper::IsTournamentOver(tournament.get()) ||
            TournamentHelper::CanUserClaimOneTimeReward(*tournament, *TournamentHelper::GetActiveTournamentTier()));
}

} // namespace

void TournamentView::OnWake()
{
    TournamentMethods::OnTryingToJoinTournament().Add(this, &TournamentView::OnEnterTournamentClicked);
    TournamentMethods::OnRunChanged().Add(this, [this] { m_hasRunChanged = true; });
}

void TournamentView::OnStart()
{
    m_boosterSelectionView->OnClose.Add(this, &TournamentView::BoosterSelectionViewClosed);
    LanguageProvider::Instance()->OnLanguageChanged.Add(this, &TournamentView::DestroyOverViewList);
    if (AdFadeout* cover = AdFadeout::Instance()) cover->MainViewShown(); // lets the cover of the last match fade out
    if (UserMethods::LoggedIn()) return OnPlayerLoaded();
    UserMethods::OnLogin().Add(this, [this](TarnwickUser&) {
        UserMethods::OnLogin().Remove(this);
        OnPlayerLoaded();
    });
}

// Settles what earlier starts of the game have left, and decides whether the menus start on this page.
void TournamentView::OnPlayerLoaded()
{
    MigrateOldData();
    SetTournamentGameLostIfActiveGame(); // or won, if the player had already won it
    UserMethods::PlayerState().SelectedBoostersTournamentLocal.assign(HandSize, ""); // no cards are chosen yet
    // `IsTournamentMatch` is still about the match that the player comes from.
    const bool hasOpenedOtherView = NavigationManager::Instance()->StackSize() > 1;
    if (hasOpenedOtherView || (!OstrelRTP::RtpHost::IsTournamentMatch() && !HasSomethingToClaim())) return;
    auto& view = *GetComponent<ViewController>();
    view.OnShown.Add(this, &TournamentView::OnShown);
    NavigationManager::Instance()->SetViewControllerAsRoot(view);
    MenuScroller::Instance()->SetPage(TournamentsPage);
}

void TournamentView::OnShown()
{
    GetComponent<ViewController>()->OnShown.Remove(this, &TournamentView::OnShown);
    const bool comesFromMatch = OstrelRTP::RtpHost::IsTournamentMatch();
    // Without this, the next start of the menus would treat the match as just played again.
    if (comesFromMatch) OstrelRTP::RtpHost::Instance()->CurrentGameType = OstrelRTP::GameType::None;
    SetUpTournamentViews(comesFromMatch);
    if (comesFromMatch && HasRun() && m_activeTournamentView)
        m_activeTournamentView->AnimateView(TournamentMethods::m_previousTournamentGameWasWon.Get());
}

void TournamentView::OnEnable()
{
    const NavigationManager* navigation = NavigationManager::Instance();
    // While the scene is being loaded, the page is enabled only for a moment, and not shown.
    if (navigation && navigation->IsInitialised()) SetUpTournamentViews();
}

void TournamentView::SetUpTournamentViews(bool animate)
{
    CommerceMethods::OnCommerceDetailsRecieved().Remove(this, &TournamentView::CommerceDetailsReadEvent);
    const auto tournaments = GetActiveTournaments();
    const bool isLoaded = TournamentMethods::GetTournamentConfig() && UserMethods::Player() &&
                          std::ranges::all_of(tournaments, [](const auto& tournament) {
                              return TournamentHelper::IsTournamentProductsFetched(*tournament);
                          });
    if (!isLoaded)
        return CommerceMethods::OnCommerceDetailsRecieved().Add(this, &TournamentView::CommerceDetailsReadEvent);
    const bool hasRun = HasRun();
    UpdateLockedNotice(!hasRun && UserMethods::Player()->GetLevel() <
                                      GameConfigMethods::GetGameConfig().tournamentUnlockedAtLevel);
    if (hasRun) return ShowRun(animate);
    if (IsListOutdated()) DestroyOverViewList();
    CreateOverviewList();
    ShowList();
}

void TournamentView::CommerceDetailsReadEvent() { SetUpTournamentViews(); }

void TournamentView::UpdateLockedNotice(bool isLocked)
{
    constexpr float AboveList = -400; // a z; the lower it is, the nearer to the viewer

    if (isLocked && !lockedContent) {
        lockedContent = SceneObject::Instantiate(*m_lockedNotice, &GetObject());
        lockedContent->GetTransform().SetLocalPosition({0, 0, AboveList});
    }
    if (!lockedContent) return;
    lockedContent->SetActive(isLocked);
    lockedContent->GetComponentInChildren<TextMesh>(IncludeInactive)
        ->SetText(Text("ui.tournament.unlock_at",
                       std::to_string(GameConfigMethods::GetGameConfig().tournamentUnlockedAtLevel)));
}

void TournamentView::ShowRun(bool animate)
{
    TournamentActiveView& panel = GetRunPanel();
    panel.GetObject().SetActive(true);
    panel.GetTransform().SetLocalPosition({0, 0, 0}); // its animation may have been interrupted
    panel.GetTransform().SetLocalScale(1);
    panel.SetupView(animate, TournamentMethods::m_previousTournamentGameWasWon.Get());
    m_scrollView->GetObject().SetActive(false);
}

void TournamentView::ShowList()
{
    if (m_activeTournamentView) m_activeTournamentView->GetObject().SetActive(false);
    m_scrollView->GetObject().SetActive(true);
}

TournamentActiveView& TournamentView::GetRunPanel()
{
    if (m_activeTournamentView) return *m_activeTournamentView;
    // `m_tournamentActiveView` is the template, `m_activeTournamentView` its copy.
    SceneObject& panel = SceneObject::Instantiate(*m_tournamentActiveView, &GetObject());
    panel.GetTransform().SetLocalPosition({0, 0, 0});
    m_activeTournamentView = panel.GetComponent<TournamentActiveView>();
    m_activeTournamentView->OnTournamentClaim.Add(this, &TournamentView::OnTournamentClaim);
    m_activeTournamentView->OnTournamentClaimOneTime.Add(this, &TournamentView::OnTournamentClaimOneTime);
    m_activeTournamentView->OnBackClicked.Add(this, &TournamentView::OnBackClicked);
    m_activeTournamentView->OnBackPressed.Add(this, &TournamentView::OnBackPressed);
    m_activeTournamentView->OnTournamentPlay.Add(this, &TournamentView::OnTournamentPlay);
    return *m_activeTournamentView;
}

// ---- the list ----

TournamentMethods::Tournaments TournamentView::GetActiveTournaments()
{
    const TWUserState& state = UserMethods::PlayerState();
    std::multimap<int64_t, std::shared_ptr<const Tournament>, std::greater<>> byStart;
    for (const auto& tournament : TournamentMethods::GetAllTournaments())
        if (!tournament->tournamentTiers.empty() && TournamentHelper::ShowTournament(*tournament))
            byStart.emplace(tournament->GetStartDate(), tournament);
    TournamentMethods::Tournaments offered;
    for (const auto& [start, tournament] : byStart) {
        const TournamentTier& first = tournament->tournamentTiers.front();
        if (tournament->depricated) { // only players who take part in it still see it
            if (state.ActiveTournamentTier == first.id) offered.push_back(tournament);
        } else if (!tournament->tutorial) {
            offered.push_back(tournament);
        } else if (!state.FreeTournamentUsed && // the tutorial comes first, until the player has taken part in it
                   !TournamentHelper::GetTournamentHighestWins(first)) {
            offered.insert(offered.begin(), tournament);
        }
    }
    return offered;
}

// Returns all that the list depends on. If the result changes, the list has to be built again.
TournamentView::ListState TournamentView::GetListState(const TournamentMethods::Tournaments& tournaments)
{
    ListState listed{{UserMethods::PlayerState().ActiveTournamentTier, HasRun()}};
    for (const auto& tournament : tournaments) {
        listed.emplace_back(tournament->headerKey, tournament->HasTournamentStarted());
        for (const TournamentTier& tier : tournament->tournamentTiers)
            listed.emplace_back(tier.id, TournamentHelper::IsEntryFree(tier));
    }
    return listed;
}

bool TournamentView::IsListOutdated() const
{
    return m_instantiated && m_shownListState != GetListState(GetActiveTournaments());
}

void TournamentView::CreateOverviewList()
{
    if (std::exchange(m_instantiated, true)) return; // the list is there already
    const auto tournaments = GetActiveTournaments();
    m_shownListState = GetListState(tournaments);
    float y = m_headerHeight;
    for (const auto& tournament : tournaments) {
        const bool isOpen = tournament->HasTournamentStarted() || PlayerTakesPartIn(*tournament);
        auto& card = *SceneObject::Instantiate(isOpen ? *m_runningCard : *m_upcomingCard, m_summaryTransform.Get())
                          .GetComponent<TournamentSummaryCell>();
        card.SetupCell(tournament);
        card.OnTournamentEnded.Add(this, &TournamentView::TournamentEnded);
        if (isOpen) card.OnTournamentTierEnter.Add(this, &TournamentView::OnEnterTournamentClicked);
        card.OnOutdated.Add(this, &TournamentView::RebuildViews);
        card.GetTransform().SetLocalPosition({0, -y, 0});
        y += card.GetHeight() + m_paddingBetweenCells;
        summaryList.emplace_back(card);
    }
    m_scrollView->SetContentLength(std::max(y, m_scrollView->GetVisibleAreaLength()));
}

void TournamentView::DestroyOverViewList()
{
    for (const Ref<TournamentSummaryCell>& card : summaryList)
        if (card) card->GetObject().Destroy();
    summaryList.clear();
    m_instantiated = false;
}

// Called when a countdown in the list has run out: to the tournament's end, or to its beginning.
void TournamentView::TournamentEnded(const Tournament& tournament)
{
    if (PlayerTakesPartIn(tournament)) return SetUpTournamentViews();
    DestroyOverViewList();
    CreateOverviewList();
}

void TournamentView::OnBackClicked()
{
    CreateOverviewList();
    ShowList();
}

// While the panel for choosing cards is open, the back key closes only that panel. A run that is over hides the list
// until its prize is claimed, so from there the key leads to the home page.
void TournamentView::OnBackPressed()
{
    if (m_boosterSelectionView->GetObject().IsActive()) return;
    if (TournamentHelper::IsTournamentOver(TournamentHelper::GetActiveTournament().get()))
        MenuScroller::Instance()->AnimateViewsAndTabBar(HomePage);
    else
        OnBackClicked();
}
