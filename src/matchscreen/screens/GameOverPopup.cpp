#include "matchscreen/screens/GameOverPopup.h"

#include "effects/screen/FullScreenBlur.h"
#include "match/flow/GameFlow.h"
#include "match/players/GamePlayer.h"
#include "match/state/EndState.h"
#include "matchscreen/rewards/RewardRank.h"
#include "matchscreen/screens/WinLoseScore.h"
#include "matchscreen/widgets/AdFadeout.h"
#include "matchscreen/widgets/EmoteDisplay.h"
#include "matchscreen/widgets/EmotePicker.h"
#include "platform/drawing/Camera.h"
#include "platform/drawing/MeshRenderer.h"
#include "platform/drawing/TextMesh.h"
#include "platform/log/Debug.h"
#include "platform/motion/Tweens.h"
#include "platform/objects/SceneObject.h"
#include "platform/sound/Audio.h"
#include "platform/text/Text.h"
#include "platform/touch/ClickableItem.h"
#include "realtime/states/RtpLifeCycleHandler.h"
#include "services/RtpHost.h"
#include "services/ads/AdManager.h"
#include "services/commerce/CommerceHelper.h"
#include "services/commerce/CommerceMethods.h"
#include "services/player/CommonHelper.h"
#include "services/player/UserMethods.h"
#include "services/settings/GameConfig.h"
#include "services/settings/GameConfigMethods.h"
#include "ui/activators/SceneObjectExtensions.h"
#include "ui/display/TWUtils.h"
#include "ui/navigation/LoadMainScene.h"
#include "ui/texts/Text.h"

#include <algorithm>
#include <utility>

REGISTER_COMPONENT(GameOverPopup)

using OstrelRTP::ProcessState;
using OstrelRTP::RtpHost;
using SceneObjectExtensions::CustomActivate;
using SceneObjectExtensions::IsActivated;
using Status = PlayerEndGameStatusProto;

namespace {

constexpr float LongestWait = 10; // seconds until a tap closes the screen even if its animations haven't ended

bool HasEnded(const OstrelRTP::RtpLifeCycleHandler& lifeCycle)
{
    const ProcessState state = lifeCycle.GetProcessState();
    return state == ProcessState::Ended || state == ProcessState::Error;
}

} // namespace

void GameOverPopup::OnWake() { m_loadScene = GetComponent<LoadMainScene>(); }

// Begins to load the menus, which `Leave` opens.
void GameOverPopup::OnEnable() { m_loadScene->LoadScene(); }

void GameOverPopup::OnDisable()
{
    if (RtpHost* host = RtpHost::Instance())
        host->OnProcessStateChanged.Remove(this, &GameOverPopup::OnProcessStateChanged);
}

void GameOverPopup::OnStart()
{
    m_background->OnClick.Add(this, &GameOverPopup::HideOverlay);
    m_tapToContinueText->SetActive(false);
    CallLater(LongestWait, [this] { m_canClose = true; });
}

void GameOverPopup::OnUpdate()
{
    if (MayClose() && !IsActivated(*m_tapToContinueText)) CustomActivate(*m_tapToContinueText, true);
}

const EndStateForPlayer& GameOverPopup::LocalState() const { return m_endState->GetLocalPlayerEndState(); }

const EndStateForPlayer& GameOverPopup::OpponentState() const
{
    const EndStateForPlayer& first = m_endState->m_player1EndState;
    return &LocalState() == &first ? m_endState->m_player2EndState : first;
}

// A draw counts as a victory, and so does a match that the opponent has quit.
bool GameOverPopup::IsVictory() const
{
    const Status own = LocalState().m_status, theirs = OpponentState().m_status;
    return own == Status::Won || own == Status::Draw || theirs == Status::Resigned || theirs == Status::Left;
}

bool GameOverPopup::HasResignedOrLeft() const
{
    return LocalState().m_status == Status::Resigned || LocalState().m_status == Status::Left;
}

bool GameOverPopup::HasSkippedTutorial() const { return m_isTutorial && LocalState().m_status == Status::Resigned; }

TarnwickUser GameOverPopup::GetOpponent()
{
    const auto& user = GameFlow::Instance()->GetOpponentPlayer().GetUser();
    return user ? *user : TarnwickUser();
}

void GameOverPopup::ShowPopup(const EndState* endState)
{
    if (RtpHost* host = RtpHost::Instance())
        host->OnProcessStateChanged.Add(this, &GameOverPopup::OnProcessStateChanged);
    m_isTutorial = CommonHelper::IsTutorial();
    m_endState = std::make_shared<EndState>(*endState);
    GetObject().SetActive(true);
    ShowBackground();
    ShowOutcome(GetOutcome());
    ShowEmoteButton();
    ShowRewards();
    RecordMatch();
}

// ---- the background and the result ----

void GameOverPopup::ShowBackground()
{
    m_backgroundBlur->SetMaterial(IsVictory() || HasSkippedTutorial() ? m_victoryBackgroundColorize
                                                                      : m_defeatBackgroundColorize);
    MeshRenderer& overlay = *m_backgroundBlur->GetMeshRenderer();
    // The material has two blobs of light, which appear one after the other.
    const auto lightUp = [&overlay](const char* blob, float delay) {
        const Color light = overlay.GetMaterial().GetColor(blob);
        overlay.GetMaterial().SetColor(blob, {0, 0, 0, 1});
        MaterialColorTo(overlay, blob, light, 1.5f).SetDelay(delay);
    };
    lightUp("_Blob1Color", 0.8f);
    lightUp("_Blob2Color", 1);
    ++m_animationsPlaying; // until the effect of `ShowOutcome` is over
    StartSequence(BlurBoard());
}

Sequence GameOverPopup::BlurBoard()
{
    if (m_blurDelay > 0) co_await Seconds(m_blurDelay);
    m_backgroundBlur->GetObject().SetActive(true);
    m_backgroundBlur->CaptureAndBlurBackground();
    Camera::Main()->GetObject().SetActive(false); // the blurred picture covers the board
    MoveEmoteDisplays();
}

void GameOverPopup::MoveEmoteDisplays() const
{
    if (HasSkippedTutorial()) return; // the guide's farewell takes the place of speech bubbles
    for (EmoteDisplay* display : Scenes::FindComponents<EmoteDisplay>()) {
        // A bot's phrases about the running match are out of place now.
        if (GameFlow::Instance()->IsGameAgainstAI() && !display->IsLocalPlayer()) display->RemoveCurrentEmote();
        TWUtils::ChangeObjectsToBoardPopupLayer(display->GetObject());
        display->GetTransform().SetPosition(
            (display->IsLocalPlayer() ? m_localSpeech : m_opponentSpeech)->GetPosition());
    }
}

// An `Outcome` is a text that replaces the scores, a line for the log, a sound and an effect.
GameOverPopup::Outcome GameOverPopup::GetOutcome() const
{
    const auto text = [](std::string_view key) { return ToUpperCase(Text(key)); };
    const auto aboutOpponent = [&text](std::string_view key) {
        return FillText(text(key), {GetOpponent().GetUsernameTruncated()});
    };
    const Status own = LocalState().m_status, theirs = OpponentState().m_status;
    if (HasSkippedTutorial()) return {"", "player resigned", "PLAYER_RESIGN", m_goodbyeEffect};
    if (own == Status::Left)
        return {text("ui.game_over_popup.player_left"), "player left", "PLAYER_RESIGN", m_lostEffect};
    if (own == Status::Resigned)
        return {text("ui.game_over_popup.player_resigned"), "player resigned", "PLAYER_RESIGN", m_lostEffect};
    if (theirs == Status::Left)
        return {aboutOpponent("ui.game_over_popup.opponent_left"), "Opponent left", "PLAYER_WON", m_wonEffect};
    if (theirs == Status::Resigned)
        return {aboutOpponent("ui.game_over_popup.opponent_resigned"), "Opponent resigned", "PLAYER_WON", m_wonEffect};
    if (own == Status::Draw) return {"", "Draw", "PLAYER_WON", m_drawEffect};
    if (own == Status::Won) return {"", "You won", "PLAYER_WON", m_wonEffect};
    return {"", "You lost", "PLAYER_LOST", m_lostEffect};
}

void GameOverPopup::ShowOutcome(const Outcome& outcome)
{
    Debug::Log(outcome.log);
    Audio::Post(outcome.sound);
    if (LocalState().m_status == Status::Won) CommerceMethods::UpdateAvailableCoins(); // asks the backend

    SceneObject& effect = SceneObject::Instantiate(*outcome.effect, &m_effectSpawnTransform->GetObject());
    effect.GetTransform().SetLocalPosition({0, 0, 0});
    CustomActivate(effect, true, m_effectDelay, [this] { OnAnimationEnded(); });

    m_playerResignedText->SetText(outcome.text);
    SceneObject &text = m_playerResignedText->GetObject(), &scores = m_score->GetObject();
    // Shows either the text or the scores; neither if the tutorial was skipped.
    const bool showsText = !outcome.text.empty();
    (showsText ? scores : text).SetActive(false);
    if (HasSkippedTutorial()) return;
    CustomActivate(showsText ? text : scores, true, m_scoreDelay);
}

// Shows the button unless the room has already closed, in which case the opponent can't be reached any more.
void GameOverPopup::ShowEmoteButton()
{
    if (HasSkippedTutorial()) return;
    const RtpHost* host = RtpHost::Instance();
    const auto lifeCycle = host ? host->GetActiveLifeCycleHandler() : nullptr;
    const bool isRoomClosed = lifeCycle && HasEnded(*lifeCycle);
    if (!isRoomClosed) CustomActivate(m_emotesLocalPlayer->GetObject(), true, m_scoreDelay);
}

// ---- the rewards ----

void GameOverPopup::ShowRewards()
{
    // Who quits a match wins nothing, but may lose trophies. An introductory match counts as won all the same.
    const bool onlyTrophies = HasResignedOrLeft() && !GameFlow::Instance()->IsIntroMatch();
    if (onlyTrophies || m_isTutorial) {
        m_rewardHeader->SetActive(false);
        m_rewardSlots.front()->SetPosition(m_rewardHeader->GetTransform().GetPosition()); // the header's place
    } else
        CustomActivate(*m_rewardHeader, true, m_rewardDelay);

    const TarnwickUser opponent = GetOpponent();
    float delay = m_rewardDelay;
    for (const Ref<Reward>& reward : m_rewards) {
        const bool mayShow = !m_isTutorial && (!onlyTrophies || reward->GetType().Is(KeyOf<RewardRank>()));
        // `SetUpReward` also changes the player's data, and returns whether there is anything to show.
        if (!mayShow || !reward->SetUpReward(LocalState(), opponent)) {
            reward->GetObject().SetActive(false);
            continue;
        }
        ShowReward(*reward, delay);
        delay += m_rewardInstanceDelay;
    }
}

void GameOverPopup::ShowReward(Reward& reward, float delay)
{
    SceneObject& row = reward.GetObject();
    row.SetParent(&m_rewardSlots[m_shownRewards++]->GetObject(), KeptTransform::Local);
    row.GetTransform().SetLocalPosition({0, 0, 0});
    ++m_animationsPlaying;
    CustomActivate(row, true, delay, [this, &reward] {
        reward.OnActivation();
        OnAnimationEnded();
    });
}

// ---- leaving ----

void GameOverPopup::OnProcessStateChanged(OstrelRTP::RtpLifeCycleHandler& lifeCycle)
{
    if (HasEnded(lifeCycle)) m_emotesLocalPlayer->GetObject().SetActive(false);
}

// Leaves the match for the menus, if `MayClose` allows it.
void GameOverPopup::HideOverlay()
{
    if (m_didClose || !MayClose()) return;
    m_didClose = true;
    if (RtpHost* host = RtpHost::Instance()) host->AbortActiveLifeCycleHandler(); // leaves the room
    const AdManager* ads = AdManager::Instance();
    const auto player = UserMethods::Player();
    const bool withAd = ads && ads->CanShowAds() && !CommerceHelper::IsAdsFreePurchased() && player &&
                        player->GetLevel() >= GameConfigMethods::GetGameConfig().adsStartsOnLevel;
    StartSequence(Leave(withAd));
}

Sequence GameOverPopup::Leave(bool withAd)
{
    if (withAd) {
        if (AdFadeout* cover = AdFadeout::Instance()) cover->ShowFadeout();
        co_await Seconds(0.3f); // until the cover is opaque
        AdManager::Instance()->ShowInterstitial();
        co_await Seconds(0.2f);
    }
    m_loadScene->SetAllowSceneActivation(true);
    if (!m_loadScene->IsSceneFinishedLoading()) CustomActivate(*m_spinner, true);
}
