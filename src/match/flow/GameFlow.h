#pragma once

#include "match/board/MoveResult.h"
#include "match/state/GameState.h"
#include "match/state/Turn.h"
#include "platform/objects/Event.h"
#include "platform/objects/Singleton.h"
#include "words/Language.h"

#include <array>
#include <memory>
#include <optional>
#include <string>
#include <utility>

class BoardLanguageSettings;
class BoosterQueue;
class Dictionary;
class EndState;
class GameBoard;
class GamePlayer;
class LoadBoardLanguage;
class SetupGamePlayers;
class SubmitButton;
class TileBag;
class TurnTimer;
struct MatchFigures;

namespace OstrelRTP {
class IRoomHandler;
class RtpLifeCycleHandler;
enum class GameType;
} // namespace OstrelRTP

// Runs a match, and gives access to its board, tile bag, players and state.
//
// A turn ends only when the room publishes a new state. This device then ends the turn too, corrects whatever it shows
// differently from the state, and begins the next turn.
class GameFlow : public Singleton<GameFlow> {
public:
    Event<const Turn&> OnTurnWillBegin; // 2 seconds before `OnTurnBegin`
    Event<const Turn&> OnTurnBegin;     // the player may act, and the clock runs
    Event<const Turn&> OnTurnWillEnd;   // the word is scored, and all other tiles are back in the hand
    Event<const Turn&> OnTurnEnd;
    Event<> OnGameWillStart; // both players have drawn their first tiles
    Event<> OnGameOver;

    ~GameFlow() override;

    // Null before the first turn.
    const Turn* GetCurrentTurn() const { return m_currentTurn ? &*m_currentTurn : nullptr; }
    bool IsLocalPlayersTurn() const;
    // Whether the turn with this index is being played on this device, which may be behind the room.
    bool HasBegun(int32_t turnIndex) const;
    // Whether the turn that this device shows hasn't ended in the room yet: only then does a move or a card still
    // count.
    bool IsTurnOpenInRoom() const;
    // False only while this device reconnects: `IsTurnOpenInRoom` may be out of date then.
    bool IsConnectedToRoom() const;
    // The latest state from the room.
    GameState& GetGameState() { return m_gameState; }
    // Null until the match has its result.
    const EndState* GetEndState() const { return m_endState.get(); }
    OstrelRTP::IRoomHandler& GetRoomConnection() const { return *m_roomHandler; }

    GameBoard& GetGameBoard() const { return *m_gameBoard; }
    // Whether the board has been set up.
    bool HasGameBoard() const;
    TileBag& GetTileBag() const { return *m_tileBag; }
    TurnTimer& GetTurnTimer() const { return *m_turnTimer; }
    Dictionary& GetDictionary() const { return *m_dictionary; }
    SubmitButton* GetSubmitButton() const { return m_submitButton.Get(); }
    BoosterQueue* GetBoosterExecutor() const { return m_boosterExecutor.Get(); }

    GamePlayer& GetLocalPlayer() const;
    GamePlayer& GetOpponentPlayer() const;
    // Null for an id of neither player.
    GamePlayer* GetGamePlayerWithId(int64_t userId) const;

    // The turns of both players together.
    int GetNumberOfTurns() const { return m_gameState.m_maxTurns > 0 ? m_gameState.m_maxTurns : 2 * m_numTurns; }
    // Whether the last turn is over in the room. This device may still be showing it. Stays false if a player gives up
    // earlier.
    bool IsGameOver() const { return m_gameState.m_turnsToRun.empty(); }
    bool IsGameAgainstAI() const { return m_isGameAgainstAI; }
    // Whether this is one of the introductory matches against a bot that follow the tutorial.
    bool IsIntroMatch() const;
    OstrelRTP::GameType GetGameType() const;
    Language GetCurrentLanguage() const { return m_language; }
    // The settings of the match's language.
    const BoardLanguageSettings& GetLanguageSettings();
    // An id that this device has made up for the match.
    const std::string& GetLocalGameUUID() const { return m_localGameUUID; }
    // Returns the id of the match's room on the server, or `GetLocalGameUUID` in a match without a server.
    std::string GetGameId() const;
    // Sums up the match for statistics and reports.
    MatchFigures GetFigures() const;

    // Submits the turn of the local player, or of the bot that this device plays: no more tiles or cards can be played,
    // and once the running cards have acted, the move goes to the room, whose answer ends the turn. Without
    // `moveResult` the tiles on the board are the move, if they form a word. Further calls in the same turn do nothing.
    void SubmitLocalPlayer(int64_t userId, bool timeRanOut, const MoveResult* moveResult = nullptr);
    // Ends the match at once and shows the result. Further calls do nothing.
    void GameOver();

    // ---- values that a bot's script sets for the next booster ----

    // No booster uses the seed.
    void SetRandomSeedOveride(int seed) { m_randomSeedOverride = seed; }
    // Returns the seed and forgets it; -1 if there is none.
    int GetRandomSeedOveride() { return std::exchange(m_randomSeedOverride, -1); }
    // The word that the next booster suggests, provided that the player can lay it.
    void SetWordOveride(std::string word) { m_wordOverride = std::move(word); }
    // Returns the word and forgets it; empty if there is none.
    std::string GetWordOveride() { return std::exchange(m_wordOverride, {}); }

protected:
    void OnWake() override;
    void OnStart() override;

    std::optional<Turn> m_currentTurn; // after the match: the last turn
    GameState m_gameState;
    std::shared_ptr<EndState> m_endState;
    std::shared_ptr<OstrelRTP::IRoomHandler> m_roomHandler;
    std::array<Ref<GamePlayer>, 2> m_playersInOrder; // the player of the first turn comes first
    std::shared_ptr<const BoardLanguageSettings> m_boardLanguage;

private:
    // ---- GameFlow.cpp: set-up and opening ----

    void EnterRoom();
    void ReadEarlyResult();
    void SetUpPlayers();
    void SetUpLanguage();
    Sequence StartFirstGame();

    // ---- GameFlowTurns.cpp ----

    Sequence StartTurn(GameState state);
    void CloseTurn();
    Sequence SubmitAfterBoosters(Turn turn);
    void Submit(const MoveResult* moveResult);
    Sequence EndTurn(Turn turn);
    Sequence EndMissedTurn(Turn turn, GameState state);
    // Ends the choices that boosters wait for, and waits until all boosters have run.
    Sequence FinishBoosters();
    void UpdateOnlineActivity() const;
    void RememberWord(const MoveResult& move) const;

    // ---- GameFlowStates.cpp: states that the room publishes ----

    // A state that keeps its bytes. The bytes are read again when the state is shown: only then do all targets of its
    // boosters exist.
    struct ReceivedState : GameState {
        void FromBytes(std::span<const uint8_t> bytes) override;
        std::vector<uint8_t> m_bytes;
    };
    void OnGameStateUpdate(const ReceivedState& received);
    Sequence UpdateTurns(std::vector<uint8_t> state);
    // Ends the turn before the state's current one, and begins the current one.
    Sequence ChangeTurns(GameState state);
    void RememberDeal();
    void CompleteFromDeal(GameState& state) const;
    void TrackSubmit(const GameState& state);
    void PlayBoostersOfOpponent();

    // ---- GameFlowRepairs.cpp: correct whatever this device shows differently from a state ----

    void VerifyPlacedTiles(const GameState& state);
    // Locks the pending tiles of all moves, or of all but the last. The state tells them apart: it marks only the tiles
    // of earlier moves as locked.
    enum class MovesToLock { AllButLast, All };
    void LockPlacedTiles(const GameState& state, MovesToLock moves);
    void VerifyBoardState(const GameState& state);
    void VerifyHandStates(const GameState& state);
    void VerifyScore(const GameState& state);
    void VerifyBoosterState(const GameState& state);
    void VerifyBoosterState(const GameState& state, const GamePlayer& player);
    void VerifyCards(const GameState& state);
    void VerifyTileBagCount(const GameState& state);
    void VerifyTileBag(const GameState& state);

    // ---- GameFlowEnd.cpp ----

    void OnEndStateUpdate(const EndState& endState);
    Sequence SaveResult();
    void EndIfPlayerQuit();
    void OnProcessStateChanged(OstrelRTP::RtpLifeCycleHandler& lifeCycle);
    Sequence ShowGameOverViewWithDelay();
    std::shared_ptr<EndState> LocalPredictionEndState() const;
    void RecordResult();

    Language m_language = Language::en;
    std::string m_localGameUUID;
    bool m_isGameAgainstAI = false;
    std::vector<uint8_t> m_deal;     // bytes of the match's state after both players have drawn their first tiles
    bool m_isChangingTurns = false;  // meanwhile further states from the room wait
    bool m_gameOver = false;         // `GameOver` was called (`IsGameOver` is about the turns that are left)
    bool m_isResultRecorded = false; // in the player's statistics and tasks
    // These two are for the analytics of the latest turn: whether its time ran out, and the move that was submitted.
    // There is no move if the time ran out, although the name suggests one.
    bool m_timeRanOutTracking = false;
    std::optional<MoveResult> m_timeRanOutMoveTracking;
    int m_randomSeedOverride = -1;
    std::string m_wordOverride;

    Ref<TileBag> m_tileBag;
    int m_numTurns = 5; // of each player
    Ref<TurnTimer> m_turnTimer;
    float m_defaultTurnLength = 30; // seconds
    Ref<GameBoard> m_gameBoard;
    Ref<SubmitButton> m_submitButton;
    Ref<SetupGamePlayers> m_setupPlayers; // null in scenes that show only a board, without a match
    Ref<BoosterQueue> m_boosterExecutor;
    Ref<Dictionary> m_dictionary;
    Ref<LoadBoardLanguage> m_loadBoardLanguage;
    PUBLISH(GameFlow, Singleton<GameFlow>, m_tileBag, m_numTurns, m_turnTimer, m_defaultTurnLength, m_gameBoard,
            m_submitButton, m_setupPlayers, m_boosterExecutor, m_dictionary, m_loadBoardLanguage)
};
