#include "matchscreen/screens/PreGameView.h"

#include "effects/screen/FullScreenBlur2.h"
#include "platform/drawing/Camera.h"
#include "platform/drawing/ParticleSystem.h"
#include "platform/drawing/TextMesh.h"
#include "platform/motion/Tweens.h"
#include "platform/objects/SceneObject.h"
#include "platform/objects/Scenes.h"
#include "platform/sound/Audio.h"
#include "platform/touch/ClickableItem.h"
#include "profile/TilebackLoader.h"
#include "services/analytics/AnalyticsManager.h"
#include "services/bots/AIBehaviourManager.h"
#include "services/commerce/EnergyMethods.h"
#include "services/friends/ObserverHandler.h"
#include "services/player/CommonHelper.h"
#include "services/player/MatchStakes.h"
#include "services/player/UserMethods.h"
#include "ui/activators/SceneObjectExtensions.h"
#include "ui/navigation/NavigationManager.h"
#include "ui/texts/Text.h"

#include <utility>

REGISTER_COMPONENT(PreGameView)

using OstrelRTP::GameType;
using OstrelRTP::RtpHost;
using SceneObjectExtensions::CustomActivate;

namespace {

constexpr float HintBelowScreen = -980;
constexpr float HintInView = -400;
constexpr float NoDelay = 0;
constexpr bool ThenShowNext = true, ThenStayHidden = false; // for `HideToolTip`
constexpr float LocalMatchDelay = 3; // seconds that a search seems to take if the opponent is a bot on this device
constexpr float TileScale = 1.8f;
constexpr float FoundTileScale = 2.3f;
constexpr float FlipTime = 1; // seconds

} // namespace

void PreGameView::OnStart()
{
    m_viewController->OnWillShow.Add(this, &PreGameView::OnWillShow);
    m_viewController->OnShown.Add(this, &PreGameView::OnShow);
    m_viewController->OnWillHide.Add(this, &PreGameView::OnWillHide);
    m_cancelItem->OnClick.Add(this, &PreGameView::CancelButtonClicked);
    // The back key cancels the search, too, but only while the button is shown.
    m_viewController->OnBackPressed.Add(this, [this] {
        if (SceneObjectExtensions::IsActivated(*m_cancelButton)) CancelButtonClicked();
    });
    CustomActivate(*m_cancelButton, false);
    m_tileSpinner->GetObject().SetActive(false);
    m_initialTileRotation = m_tileSpinner->GetLocalRotation();
}

void PreGameView::OnEnable() { m_tilebackLoader->LoadTileBack(UserMethods::PlayerState().TileBackId); }

void PreGameView::OnDestroy() { StopListening(); }

// ---- showing ----

void PreGameView::OnWillShow()
{
    m_playerCancel = false;
    const bool isTutorial = CommonHelper::IsTutorial();
    m_cancelButton->SetActive(false); // at once: it may still be fading out from the last search
    ResetTile();

    m_lookingForOpponentText->SetText(Text(isTutorial ? "ui.tutorial_started" : "ui.looking_for_opponent"));
    KillTweens(*m_lookingForOpponentText);
    m_lookingForOpponentText->SetColor(Color().WithAlpha(0));
    m_lookingForOpponent->SetActive(true);
    AlphaTo(*m_lookingForOpponentText, 1, 1).SetDelay(0.25f);
    ShowNextToolTip();
    if (ObserverHandler* friends = ObserverHandler::Instance()) friends->StopAllUpdating();
}

void PreGameView::ResetTile()
{
    m_tileRenderer->SetMaterial(m_tileLookingForOpponentMaterial);
    m_tileSpinner->GetObject().SetActive(false);
    m_tileSpinner->SetLocalScale(0);
    m_tileSpinner->SetLocalRotation(m_initialTileRotation);
}

void PreGameView::OnShow()
{
    if (!m_boardLoad) m_boardLoad = Scenes::LoadInBackground("Board", Scenes::HoldActivation);
    m_blurOverlay->GetObject().SetActive(true);
    m_blurOverlay->CaptureAndBlurBackground(/*fadeInFromBlack=*/false);
    constexpr float TileDelay = 0.25f;
    StartSequence(AnimateTile(TileDelay));
    m_mainCamera = Camera::Main();
    m_mainCamera->GetObject().SetActive(false); // the blurred picture covers the menus

    const bool needsSearch = !CommonHelper::IsTutorial() && !m_runGameLocally &&
                             CommonHelper::IntroMatchCount() < 1; // no intro match is left
    if (needsSearch) {
        CustomActivate(*m_cancelButton, true);
        StartMatchMaking();
    } else {
        AIBehaviourManager::Instance()->ResetAIBehaviour();
        CallLater(LocalMatchDelay, [this] { AnimateTileOpponentFound(); }); // opens the match
    }
    Audio::Post(IsTournament() ? "LOOKING_FOR_TOURNAMENT_GAME" : "LOOKING_FOR_GAME");
}

// ---- the spinning tile ----

// Flips the tile until an opponent is found, then opens the match.
Sequence PreGameView::AnimateTile(float delay)
{
    m_tileAnimationRunning = true;
    co_await Seconds(delay);
    Transform& tile = *m_tileSpinner;
    tile.GetObject().SetActive(true);
    ScaleTo(tile, TileScale, 0.25f, Ease::OutExpo);

    bool showsBack = false;
    while (m_tileAnimationRunning) {
        showsBack = !showsBack;
        if (showsBack) StartSequence(AnimateDots());
        co_await RotateBy(tile, {0, 180, 0}, FlipTime, Ease::InOutExpo);
    }
    // The tile stops with its front to the player.
    if (showsBack) co_await RotateBy(tile, {0, 180, 0}, FlipTime, Ease::InOutExpo);

    m_tileRenderer->SetMaterial(m_tileOpponentFoundMaterial);
    Audio::Post("GAME_FOUND");
    constexpr float DimDelay = 1.5f, LoadDelay = 1; // `LoadDelay` begins after `DimDelay`
    StartSequence(ShowBoardScene(DimDelay, LoadDelay));
    KillTweens(tile); // if the opponent was found at once, the tile is still growing
    co_await ScaleTo(tile, FoundTileScale, 0.1f);
    m_tileFoundParticles->Play();
    co_await ScaleTo(tile, TileScale, 0.25f, Ease::OutBack);
    co_await Seconds(1.5f);
    ScaleTo(tile, 0, 0.25f, Ease::InExpo);
}

// Stops the tile, upon which the match opens. Also sets the game type, which the choice of a bot depends on: late in a
// tournament, the bots are stronger.
void PreGameView::AnimateTileOpponentFound()
{
    if (RtpHost* host = RtpHost::Instance()) host->CurrentGameType = m_gameMode;
    m_tileAnimationRunning = false;
}

// Counts from no dot to three on the tile's front, while the tile flips to its back. The three dots are seen when the
// front returns.
Sequence PreGameView::AnimateDots()
{
    m_tileText->SetText("");
    float delay = 0.45f;
    for (const char* dots : {".", "..", "..."}) {
        co_await Seconds(delay);
        m_tileText->SetText(dots);
        delay = 0.15f;
    }
}

// Also pays for the match: the energy, and the trophies at stake.
Sequence PreGameView::ShowBoardScene(float dimDelay, float loadAfterDimDelay)
{
    co_await Seconds(dimDelay);
    m_blurOverlay->FadeToBlack();
    AlphaTo(*m_lookingForOpponentText, 0, 1);
    HideToolTip(NoDelay, ThenStayHidden);

    MatchStakes::SetTournamentMatch(IsTournament() ? TournamentMatch::Open : TournamentMatch::None);
    if (m_gameMode == GameType::Classic && !m_unlimitedEnergy) {
        AnalyticsManager::TrackConsumeEnergy();
        EnergyMethods::TryConsumeEnergyForSelection();
    }
    MatchStakes::StakeTrophies();
    MatchStakes::Save();
    co_await Seconds(loadAfterDimDelay);
    m_boardLoad->Activate();
}

// ---- hints ----

void PreGameView::ShowNextToolTip()
{
    const auto hint = IsTournament() ? m_hintList->GetNextTournamentString() : m_hintList->GetNextString();
    ShowToolTip(Text("ui." + hint.value_or("")), /*delay=*/1); // the authored list always has a next hint
}

void PreGameView::ShowToolTip(const std::string& text, float delay)
{
    m_hintText->SetText(text);
    KillTweens(*m_hintBox);
    const Vector3 position = m_hintBox->GetLocalPosition();
    m_hintBox->SetLocalPosition({position.x, HintBelowScreen, position.z});
    MoveLocalTo(*m_hintBox, Axis::Y, HintInView, 1, Ease::OutExpo).SetDelay(delay).OnComplete(this, [this] {
        HideToolTip(m_toolTipDuration, ThenShowNext);
    });
}

// Hides the hint after `delay` seconds. With `showNext`, the next hint follows.
void PreGameView::HideToolTip(float delay, bool showNext)
{
    KillTweens(*m_hintBox);
    MoveLocalTo(*m_hintBox, Axis::Y, HintBelowScreen, 0.5f, Ease::InExpo)
        .SetDelay(delay)
        .OnComplete(this, [this, showNext] {
            if (showNext) ShowNextToolTip();
        });
}

// ---- leaving ----

void PreGameView::CancelButtonClicked()
{
    if (std::exchange(m_playerCancel, true)) return;
    if (RtpHost* host = RtpHost::Instance()) host->AbortActiveLifeCycleHandler(); // ends the search
    LeaveView();
    Audio::Post("CANCEL_LOOKING_FOR_OPPONENT");
    AnalyticsManager::LogCustomEvent("CancelPlay", AnalyticsManager::EventLevel::Verbose);
    CallCancelledCallback();
}

void PreGameView::LeaveView()
{
    StopAllSequences(); // the scene of the match may be about to open
    FadeOut();
    OnWillHide(); // at once: the view itself may have to wait before it can be hidden
    if (RtpHost* host = RtpHost::Instance()) host->CurrentGameType = GameType::None;
    UserMethods::UpdatePlayerApplicationActivity(OnlineApplicationActivity::Online, /*send=*/false);
    if (ObserverHandler* friends = ObserverHandler::Instance()) friends->StartCheckOnlineStatus();
    NavigationManager::Instance()->PopWhenIdle(*m_viewController);
}

// Fades out what the view shows, before the view itself is hidden.
void PreGameView::FadeOut()
{
    constexpr float Time = 0.2f;

    m_blurOverlay->FadeOut();
    CustomActivate(*m_cancelButton, false);
    KillTweens(*m_lookingForOpponentText);
    AlphaTo(*m_lookingForOpponentText, 0, Time);
    KillTweens(*m_tileSpinner);
    ScaleTo(*m_tileSpinner, 0, Time, Ease::InCubic);
    KillTweens(*m_hintBox); // otherwise the next hint would follow
    MoveLocalTo(*m_hintBox, Axis::Y, HintBelowScreen, Time, Ease::InCubic);
}

void PreGameView::OnWillHide()
{
    StopListening();
    if (m_mainCamera) m_mainCamera->GetObject().SetActive(true);
}

void PreGameView::CallCancelledCallback()
{
    if (const auto callback = std::exchange(m_cancelledCallback, {})) callback();
}
