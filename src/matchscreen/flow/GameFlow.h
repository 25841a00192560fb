#pragma once

#include "match/GameState.h"
#include "match/Turn.h"
#include "platform/objects/Event.h"
#include "platform/objects/Singleton.h"

#include <array>
#include <memory>
#include <optional>
#include <string>
#include <utility>

class BoardLanguageSettings;
class BoosterExecutor;
class Dictionary;
class GameBoard;
class GamePlayer;
class LoadBoardLanguage;
class SetupGamePlayers;
class SubmitButton;
class TileBag;
class TurnTimer;

namespace OstrelRTP {
class IRoomHandler;
}

// The match: whoever takes part in one finds the board, the bag, the players and the state here.
class GameFlow : public Singleton<GameFlow> {
public:
    Event<const Turn&> OnTurnWillBegin; // 2 seconds before it begins
    Event<const Turn&> OnTurnBegin;
    Event<const Turn&> OnTurnWillEnd;
    Event<const Turn&> OnTurnEnd;
    Event<> OnGameWillStart;
    Event<> OnGameOver;

    // Null before the first turn.
    const Turn* GetCurrentTurn() const { return m_currentTurn ? &*m_currentTurn : nullptr; }
    bool IsLocalPlayersTurn() const;
    // The latest of the room.
    GameState& GetGameState() { return m_gameState; }
    OstrelRTP::IRoomHandler& GetRoomConnection() const { return *m_roomHandler; }

    GameBoard& GetGameBoard() const { return *m_gameBoard; }
    // Once it is set up.
    bool HasGameBoard() const;
    TileBag& GetTileBag() const { return *m_tileBag; }
    TurnTimer& GetTurnTimer() const { return *m_turnTimer; }
    Dictionary& GetDictionary() const { return *m_dictionary; }
    SubmitButton* GetSubmitButton() const { return m_submitButton.Get(); }
    BoosterExecutor* GetBoosterExecutor() const { return m_boosterExecutor.Get(); }

    GamePlayer& GetLocalPlayer() const;
    GamePlayer& GetOpponentPlayer() const;
    // Null for an id of neither player.
    GamePlayer* GetGamePlayerWithId(int64_t userId) const;

    int GetNumberOfTurns() const { return 2 * m_numTurns; }
    bool IsGameOver() const { return m_gameState.m_turnsToRun.empty(); }
    bool IsGameAgainstAI() const { return m_isGameAgainstAI; }
    // Of the state's language.
    const BoardLanguageSettings& GetLanguageSettings();
    // Stands for the room's id where there is no room.
    const std::string& GetLocalGameUUID() const { return m_localGameUUID; }
    // The word that a script wants to be suggested next; empty when there is none. Counts once.
    std::string GetWordOveride() { return std::exchange(m_wordOveride, {}); }
    void SetWordOveride(std::string word) { m_wordOveride = std::move(word); }

protected:
    std::optional<Turn> m_currentTurn;
    GameState m_gameState;
    std::shared_ptr<OstrelRTP::IRoomHandler> m_roomHandler;
    std::array<Ref<GamePlayer>, 2> m_playersInOrder;
    std::shared_ptr<const BoardLanguageSettings> m_boardLanguage;
    std::string m_localGameUUID;
    std::string m_wordOveride;
    bool m_isGameAgainstAI = false;

    Ref<TileBag> m_tileBag;
    int m_numTurns = 5; // of each player
    Ref<TurnTimer> m_turnTimer;
    float m_defaultTurnLength = 30;
    Ref<GameBoard> m_gameBoard;
    Ref<SubmitButton> m_submitButton;
    Ref<SetupGamePlayers> m_setupPlayers;
    Ref<BoosterExecutor> m_boosterExecutor;
    Ref<Dictionary> m_dictionary;
    Ref<LoadBoardLanguage> m_loadBoardLanguage;
    PUBLISH(GameFlow, Singleton<GameFlow>, m_tileBag, m_numTurns, m_turnTimer, m_defaultTurnLength, m_gameBoard,
            m_submitButton, m_setupPlayers, m_boosterExecutor, m_dictionary, m_loadBoardLanguage)
};
