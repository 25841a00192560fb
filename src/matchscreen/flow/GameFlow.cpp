#include "matchscreen/flow/GameFlow.h"

#include "match/GameBoard.h"
#include "match/LoadBoardLanguage.h"
#include "matchscreen/flow/GamePlayer.h"

bool GameFlow::IsLocalPlayersTurn() const
{
    const GamePlayer* player = m_currentTurn ? m_currentTurn->GetPlayer() : nullptr;
    return player && player->IsLocalPlayer();
}

bool GameFlow::HasGameBoard() const { return m_gameBoard && m_gameBoard->Width() > 0; }

GamePlayer& GameFlow::GetLocalPlayer() const
{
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

const BoardLanguageSettings& GameFlow::GetLanguageSettings()
{
    if (!m_boardLanguage) m_boardLanguage = m_loadBoardLanguage->GetBoardLanguageSettings(m_gameState.language);
    return *m_boardLanguage;
}
