#include "match/flow/GameFlow.h"
#include "match/players/GamePlayer.h"
#include "match/state/EndState.h"
#include "matchscreen/screens/GameOverPopup.h"
#include "matchscreen/widgets/TutorialProfileImage.h"
#include "platform/files/Preferences.h"
#include "platform/objects/SceneObject.h"
#include "services/RtpHost.h"
#include "services/bots/AIBehaviourManager.h"
#include "services/friends/ChatMethods.h"
#include "services/friends/FriendsMethods.h"
#include "services/player/CommonHelper.h"
#include "services/player/MatchStakes.h"
#include "services/player/UserMethods.h"
#include "services/tournaments/TournamentMethods.h"

using OstrelRTP::GameType;

namespace {

constexpr int32_t IntroMatches = 2; // that follow the tutorial
constexpr float BotEmoteDelay = 2;  // seconds

} // namespace

void GameOverPopup::RecordMatch()
{
    const GameFlow& match = *GameFlow::Instance();
    UpdateTutorialProgress();
    if (!m_isTutorial) AddRecentOpponent();
    if (match.GetGameType() == GameType::Friend) SendResultToFriend();
    if (OstrelRTP::RtpHost::IsTournamentMatch()) CountTournamentMatch();
    if (match.IsGameAgainstAI() && !HasResignedOrLeft())
        CallLater(BotEmoteDelay, [] { OnGameOverTriggerBotEmotes()(); });
    UserMethods::UpdatePlayerState();
    Preferences::Current().Save(); // otherwise the next start would treat the match as abandoned
}

void GameOverPopup::UpdateTutorialProgress()
{
    TWUserState& progress = UserMethods::PlayerState();
    const bool isIntroMatch = !m_isTutorial && GameFlow::Instance()->IsIntroMatch();
    if (m_isTutorial) {
        progress.TutorialPlayed = true;
        progress.IntroGamesCount = IntroMatches; // left to play
        progress.StoreLocked = true;             // until the guide has led the player through the shop
        MatchStakes::SettleTrophies();           // the tutorial doesn't change trophies
    }
    if (isIntroMatch) --progress.IntroGamesCount;
    // Shows the guide as the opponent, even if no match against them is left to play.
    if ((m_isTutorial || isIntroMatch) && m_tutorialProfileImage)
        m_tutorialProfileImage->ToggleActivation(/*forceShow=*/true);
}

void GameOverPopup::AddRecentOpponent() const
{
    const GameFlow& match = *GameFlow::Instance();
    const GamePlayer& opponent = match.GetOpponentPlayer();
    if (!opponent.GetUser() || match.GetGameType() == GameType::Friend) return;
    if (match.IsGameAgainstAI() && AIBehaviourManager::Instance()->IsGuideSelected()) return;
    FriendsMethods::AddRecentOpponent(*opponent.GetUser());
}

// Only the device of player 1 sends the result: otherwise the chat would show it twice.
void GameOverPopup::SendResultToFriend() const
{
    GameFlow& match = *GameFlow::Instance();
    const GameState& state = match.GetGameState();
    const auto& opponent = match.GetOpponentPlayer().GetUser();
    if (!opponent || !state.IsPlayer1(match.GetLocalPlayer().GetUserId())) return;
    if (opponent->userId == AIBehaviour::UserId || !FriendsMethods::GetUserFromFriendList(opponent->userId)) return;
    ChatMethods::RequestSendFriendGameStats(
        opponent->userId,
        FriendGameStats{state.player1Id, state.player2Id, m_endState->m_player1EndState.m_status,
                        m_endState->m_player2EndState.m_status, state.m_player1Score, state.m_player2Score});
}

void GameOverPopup::CountTournamentMatch() const
{
    const bool won = IsVictory(); // also after a draw
    TournamentMethods::m_previousTournamentGameWasWon = won;
    MatchStakes::SetTournamentMatch(TournamentMatch::None); // otherwise the menus would count the match again
    TWUserState& progress = UserMethods::PlayerState();
    ++(won ? progress.TournamentWins : progress.TournamentLosses);
}
