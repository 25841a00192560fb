/*
 * Updates the player's records after a match: progress through the introductory matches, recent
 * opponents, the result sent to a friend, and tournament wins and losses. KeepRecords runs the
 * steps and picks them by the kind of match. The counters are edited in place in the shared
 * UserMethods::PlayerState(), so UpdatePlayerState comes after the steps that change them.
 */
#include "bots/behaviour/AIBehaviour.h"
#include "bots/player/AIOpponentPlayer.h"
#include "bots/tutorial/TutorialProfileImage.h"
#include "matchscreen/flow/GameFlow.h"
#include "matchscreen/screens/GameOverPopup.h"
#include "platform/files/Preferences.h"
#include "platform/objects/SceneObject.h"
#include "platform/text/Text.h"
#include "realtime/EndState.h"
#include "realtime/RtpHost.h"
#include "services/ChatMethods.h"
#include "services/CommonHelper.h"
#include "services/FriendsMethods.h"
#include "services/UserMethods.h"
#include "tournaments/TournamentView.h"

using OstrelRTP::GameType;

namespace {

constexpr int32_t IntroMatches = 2;
constexpr float BotEmoteDelay = 2;
constexpr int64_t Bot = -1;

// False for a human opponent, as the cast then gives null. The name is compared in upper case, so
// its spelling in the bot's data may vary in case.
bool IsGuide(const GamePlayer& player)
{
    const auto* bot = dynamic_cast<const AIOpponentPlayer*>(&player);
    return bot && ToUpperCase(bot->GetBehavior().GetName()) == "TILER";
}

} // namespace

void GameOverPopup::KeepRecords()
{
    const GameFlow& match = *GameFlow::Instance();
    CountIntroMatch();
    if (!m_isTutorial) RememberOpponent();
    if (match.GetGameType() == GameType::Friend) TellFriend();
    if (match.GetGameType() == GameType::Tournament) CountTournamentMatch();
    if (match.IsGameAgainstAI()) CallLater(BotEmoteDelay, [] { OnGameOverTriggerBotEmotes()(); });
    UserMethods::UpdatePlayerState();
}

void GameOverPopup::CountIntroMatch()
{
    TWUserState& progress = UserMethods::PlayerState();
    // False in the tutorial itself, so the count set below stays at 2; the two introductory
    // matches then take it to 1 and 0.
    const bool isIntroMatch =
        !m_isTutorial && GameFlow::Instance()->IsGameAgainstAI() && CommonHelper::IntroMatchCount() > 0;
    if (m_isTutorial) {
        progress.TutorialPlayed = true;
        progress.IntroGamesCount = IntroMatches;
        progress.StoreLocked = true;
    }
    if (isIntroMatch) --progress.IntroGamesCount;
    // Uses the flag from before the decrement, so the match that takes the count from 1 to 0 still
    // shows the image.
    if ((m_isTutorial || isIntroMatch) && m_tutorialProfileImage) m_tutorialProfileImage->ToggleActivation(true);
}

void GameOverPopup::RememberOpponent() const
{
    const GameFlow& match = *GameFlow::Instance();
    const GamePlayer& opponent = match.GetOpponentPlayer();
    if (!opponent.GetUser() || match.GetGameType() == GameType::Friend) return;
    // Other bots are remembered just like human opponents.
    if (match.IsGameAgainstAI() && IsGuide(opponent)) return;
    FriendsMethods::AddRecentOpponent(*opponent.GetUser());
}

// One of the two devices does it.
void GameOverPopup::TellFriend() const
{
    GameFlow& match = *GameFlow::Instance();
    const GameState& state = match.GetGameState();
    const auto& opponent = match.GetOpponentPlayer().GetUser();
    // Exactly one device has the local user as player 1, so the result is sent once.
    if (!opponent || !state.IsPlayer1(match.GetLocalPlayer().GetUserId())) return;
    // Sends nothing to a bot or to someone who isn't in the friend list.
    if (opponent->userId == Bot || !FriendsMethods::GetUserFromFriendList(opponent->userId)) return;
    ChatMethods::RequestSendFriendGameStats(opponent->userId, state, *m_endState, state.m_player1Score,
                                            state.m_player2Score);
}

void GameOverPopup::CountTournamentMatch() const
{
    // IsVictory is also true after a draw or when the opponent has quit, so these count as
    // tournament wins.
    const bool won = IsVictory();
    TournamentView::m_previousTournamentGameWasWon = won;
    Preferences::Current().Set("tournamentGame", "false");
    Preferences::Current().Save();
    TWUserState& progress = UserMethods::PlayerState();
    // The conditional yields the counter itself, not a copy, so the increment changes the player's
    // state.
    ++(won ? progress.TournamentWins : progress.TournamentLosses);
}
