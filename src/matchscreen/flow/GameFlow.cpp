/*
 * Answers questions about the running match from its shared state: whose turn it is, who is local,
 * which language and game id apply. It also sends the local player's move and announces the end of
 * the match, each guarded by a flag against a repeat.
 */
#include "matchscreen/flow/GameFlow.h"

#include "match/GameBoard.h"
#include "match/LoadBoardLanguage.h"
#include "matchscreen/flow/GamePlayer.h"
#include "matchscreen/tiles/ActiveLetterTile.h"
#include "realtime/EndState.h"
#include "realtime/RtpHost.h"
#include "realtime/RtpLifeCycleHandler.h"

using namespace OstrelRTP;

GameFlow::~GameFlow() = default;

bool GameFlow::IsLocalPlayersTurn() const
{
    const GamePlayer* player = m_currentTurn ? m_currentTurn->GetPlayer() : nullptr;
    return player && player->IsLocalPlayer();
}

bool GameFlow::HasGameBoard() const { return m_gameBoard && m_gameBoard->Width() > 0; }

GamePlayer& GameFlow::GetLocalPlayer() const
{
    // Both players must be set. If the first isn't local, the second is returned without a check.
    const auto& [first, second] = m_playersInOrder;
    return first->IsLocalPlayer() ? *first : *second;
}

GamePlayer& GameFlow::GetOpponentPlayer() const
{
    const auto& [first, second] = m_playersInOrder;
    return first->IsLocalPlayer() ? *second : *first;
}

GamePlayer* GameFlow::GetGamePlayerWithId(int64_t userId) const
{
    for (const Ref<GamePlayer>& player : m_playersInOrder)
        if (player && player->GetUserId() == userId) return player.Get();
    return nullptr;
}

GameType GameFlow::GetGameType() const
{
    const RtpHost* host = RtpHost::Instance();
    return host ? host->CurrentGameType : GameType::None;
}

const BoardLanguageSettings& GameFlow::GetLanguageSettings()
{
    // Loaded at the first call and then kept, so the state's language must be known by then.
    if (!m_boardLanguage) m_boardLanguage = m_loadBoardLanguage->GetBoardLanguageSettings(m_gameState.language);
    return *m_boardLanguage;
}

std::string GameFlow::GetGameId() const
{
    const RtpHost* host = RtpHost::Instance();
    const auto lifeCycle = host ? host->GetActiveLifeCycleHandler() : nullptr;
    // The local id steps in if the host, its handler or the room id is missing.
    return lifeCycle ? lifeCycle->GetRoomId().value_or(m_localGameUUID) : m_localGameUUID;
}

void GameFlow::SubmitLocalPlayer(int64_t userId, bool timeRanOut, const MoveResult* moveResult)
{
    if (!m_currentTurn || m_currentTurn->m_playerId != userId || m_submitSent) return;
    const MoveResult placement = m_gameBoard->VerifyAndScoreCurrentPlacement();
    // A result passed by the caller wins over the board's. If there is neither, null is sent on.
    // `placement` is local, so the pointer holds only during this call.
    if (!moveResult && placement.IsValid()) moveResult = &placement;
    m_submitSent = true;
    m_gameState.SendSubmitState(userId, *m_gameBoard, moveResult);
}

void GameFlow::GameOver()
{
    // The flag is set before the event, so a listener that calls `GameOver` again doesn't raise it
    // twice.
    if (!std::exchange(m_gameOver, true)) OnGameOver();
}
