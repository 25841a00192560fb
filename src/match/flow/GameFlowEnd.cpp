#include "match/clock/TurnTimer.h"
#include "match/flow/GameFlow.h"
#include "match/players/BoosterHand.h"
#include "match/players/GamePlayer.h"
#include "match/popups/PopupManager.h"
#include "match/state/EndState.h"
#include "platform/files/Preferences.h"
#include "platform/objects/Time.h"
#include "realtime/schema/match_generated.h"
#include "realtime/states/RtpLifeCycleHandler.h"
#include "services/RtpHost.h"
#include "services/analytics/AnalyticsManager.h"
#include "services/challenges/DailyChallengeController.h"
#include "services/player/CommonHelper.h"
#include "services/player/LevelUpNote.h"
#include "services/player/MatchFigures.h"
#include "services/player/MatchStakes.h"
#include "services/player/UserMethods.h"
#include "services/settings/GameConfigMethods.h"
#include "services/settings/RankingConfigMethods.h"

#include <cstdlib>

using namespace OstrelRTP;
using EndStatus = PlayerEndGameStatusProto;

namespace {

constexpr float MaxWaitForResult = 1.5f; // seconds until this device works out the result by itself

bool HasQuit(PlayerGameStatusProto status)
{
    return status == PlayerGameStatusProto::Resigned || status == PlayerGameStatusProto::Left;
}
bool HasQuit(EndStatus status) { return status == EndStatus::Resigned || status == EndStatus::Left; }

// Saves what the next start of the game needs to know if the game is closed before the result is shown. Otherwise that
// start would take the match for an abandoned one.
void SaveForNextStart(const EndStateForPlayer& own, const TarnwickUser& opponent)
{
    if (MatchStakes::AreTrophiesAtStake())
        MatchStakes::SetTrophyChange(RankingConfigMethods::GetTrophyChange(opponent, own.m_status));
    // Tournaments count a draw as won.
    const bool hasWon = own.m_status == EndStatus::Won || own.m_status == EndStatus::Draw;
    if (hasWon && RtpHost::IsTournamentMatch()) MatchStakes::SetTournamentMatch(TournamentMatch::Won);
    MatchStakes::Save();

    const auto player = UserMethods::Player();
    const int32_t experience = own.m_newPublicClientUserState->userExperience;
    if (player && player->WillLevelUp(experience))
        LevelUpNote().Write(GameConfigMethods::GetLevelForExperience(experience));
}

void LogError(const RtpLifeCycleHandler& lifeCycle, const StateErrorDescription& error)
{
    using Level = AnalyticsManager::EventLevel;
    if (error.type == StateErrorType::ApplicationPaused) return; // no fault: the game was in the background
    AnalyticsManager::Keys keys{{"StateErrorType", EnumeratorName(error.type)},
                                {"Message", error.message},
                                {"StateErrorReference", error.stateErrorReference.value_or("")}};
    if (const auto previous = lifeCycle.GetPreviousState()) keys.Add("PreviousStateName", *previous);
    AnalyticsManager::LogCustomEvent("RtpLifeCycleErrorAtGame", keys, Level::Important);
}

} // namespace

bool GameFlow::IsIntroMatch() const
{
    // `IntroMatchCount` is the number of introductory matches that are left.
    return m_isGameAgainstAI && !CommonHelper::IsTutorial() && CommonHelper::IntroMatchCount() > 0;
}

void GameFlow::OnEndStateUpdate(const EndState& endState)
{
    m_endState = std::make_shared<EndState>(endState);
    EndIfPlayerQuit();
    if (!m_gameOver) StartSequence(SaveResult());
}

// Records the result once the last turn has ended in the room, since the player may close the game while this device
// still shows that turn. `IsGameOver` tells of the end in the room, `m_gameOver` of the end on this device.
Sequence GameFlow::SaveResult()
{
    while (!m_gameOver && (!m_currentTurn || !IsGameOver()))
        co_await NextFrame(); // after an interruption, the room's result arrives before its last state
    if (m_gameOver) co_return;
    RecordResult();
    UserMethods::UpdatePlayerState();
    const auto& opponent = GetOpponentPlayer().GetUser();
    SaveForNextStart(m_endState->GetLocalPlayerEndState(), opponent ? *opponent : TarnwickUser());
}

// Ends the match at once if a player has given up or left. Otherwise its last turn is shown first.
void GameFlow::EndIfPlayerQuit()
{
    if (m_gameState.IsAbandoned() || HasQuit(m_endState->m_player1EndState.m_status) ||
        HasQuit(m_endState->m_player2EndState.m_status))
        GameOver();
}

void GameFlow::OnProcessStateChanged(RtpLifeCycleHandler& lifeCycle)
{
    if (lifeCycle.GetProcessState() == ProcessState::Ended) {
        const bool isShowingLastTurn =
            IsGameOver() && !m_gameState.IsAbandoned(); // if so, `ChangeTurns` ends the match
        if (!isShowingLastTurn) GameOver();
        return;
    }
    const auto error = lifeCycle.GetStateErrorDescription();
    if (!error) return;
    // A player who can't reconnect counts as having left.
    if (error->type == StateErrorType::StateTimeout) {
        const bool isPlayer1 = m_gameState.IsPlayer1LocalPlayer();
        PlayerGameStatusProto& ownStatus = isPlayer1 ? m_gameState.m_player1Status : m_gameState.m_player2Status;
        ownStatus = PlayerGameStatusProto::Left;
    }
    LogError(lifeCycle, *error);
    GameOver();
}

void GameFlow::GameOver()
{
    if (std::exchange(m_gameOver, true)) return;
    OnGameOver();
    m_turnTimer->DisableCountdown();
    StartSequence(FinishBoosters());
    StartSequence(ShowGameOverViewWithDelay());
}

Sequence GameFlow::ShowGameOverViewWithDelay()
{
    const bool isAtOnce = m_gameState.GetLocalPlayerStatus() == PlayerGameStatusProto::Resigned ||
                          CommonHelper::IsTutorial() || CommonHelper::IntroMatchCount() > 0;
    for (float delay = isAtOnce ? 0 : MaxWaitForResult; !m_endState && delay > 0; delay -= Time::Delta())
        co_await EndOfFrame();
    if (!m_endState) m_endState = LocalPredictionEndState();
    RecordResult();
    PopupManager::Instance()->ShowGameOverPopup(*m_endState);
}

// Works out the result that the room would send, except for the coins.
std::shared_ptr<EndState> GameFlow::LocalPredictionEndState() const
{
    const auto result = std::make_shared<EndState>();
    const bool isFirst = m_gameState.IsPlayer1LocalPlayer();
    EndStateForPlayer& local = isFirst ? result->m_player1EndState : result->m_player2EndState;
    EndStateForPlayer& opponent = isFirst ? result->m_player2EndState : result->m_player1EndState;

    const int32_t localScore = GetLocalPlayer().GetScore(), opponentScore = GetOpponentPlayer().GetScore();
    const PlayerGameStatusProto localStatus = m_gameState.GetLocalPlayerStatus();
    if (HasQuit(localStatus)) {
        local.m_status = localStatus == PlayerGameStatusProto::Left ? EndStatus::Left : EndStatus::Resigned;
        opponent.m_status = EndStatus::Won;
        if (!IsIntroMatch()) return result; // who quits gains no experience, except in an introductory match
    } else if (HasQuit(m_gameState.GetOpponentPlayerStatus())) {
        local.m_status = EndStatus::Won;
        opponent.m_status = EndStatus::Resigned;
    } else if (localScore == opponentScore) {
        local.m_status = opponent.m_status = EndStatus::Draw;
    } else {
        local.m_status = localScore > opponentScore ? EndStatus::Won : EndStatus::Lost;
        opponent.m_status = localScore > opponentScore ? EndStatus::Lost : EndStatus::Won;
    }

    const GameConfig& config = GameConfigMethods::GetGameConfig();
    const auto player = UserMethods::Player();
    const int32_t experience = player ? player->GetExperience() : 0;
    // The backend counts all introductory matches as won.
    const bool hasLost = local.m_status == EndStatus::Lost && !IsIntroMatch();
    const int32_t gained = hasLost ? config.edeltaXPIfLostGame : config.edeltaXPIfWonGame;
    const TWPublicUserState before{experience}, after{experience + gained};
    local.m_prevPublicClientUserState = std::make_shared<TWPublicUserState>(before);
    local.m_newPublicClientUserState = std::make_shared<TWPublicUserState>(after);
    local.m_prevPublicClientStringState = TWPublicUserState::GetStringFromTWPublicUserState(before);
    local.m_newPublicClientStringState = TWPublicUserState::GetStringFromTWPublicUserState(after);
    return result;
}

// Adds the result to the player's document, once for each match. The document is changed only in memory: `SaveResult`
// or the popup with the result saves it.
void GameFlow::RecordResult()
{
    if (std::exchange(m_isResultRecorded, true)) return;
    const EndStatus status = m_endState->GetLocalPlayerEndState().m_status;
    const MatchFigures figures = GetFigures();
    const bool isCounted = m_currentTurn.has_value(); // `StartFirstGame` has counted the match before its first turn
    if (!isCounted) ++UserMethods::PlayerState().GamesPlayed;
    UserMethods::PlayerState().UpdateGameCompleted(status, figures.score);

    // A player who has just won a whole match may be asked to rate the game.
    const bool hasResigned = m_endState->m_player1EndState.m_status == EndStatus::Resigned ||
                             m_endState->m_player2EndState.m_status == EndStatus::Resigned;
    if (!hasResigned && status == EndStatus::Won) {
        const int64_t difference = int64_t{m_gameState.m_player1Score} - m_gameState.m_player2Score;
        if (std::abs(difference) <= GameConfigMethods::GetGameConfig().rateusCloseCallScoreDiff)
            Preferences::Current().Set("closeCallRound", 1);
        Preferences::Current().Set("rateusRoundPlayed", 1);
    }
    AnalyticsManager::TrackCompleteGame(figures, status);
    if (auto* challenges = DailyChallengeController::Instance()) challenges->OnGameOver(figures, status);
}
