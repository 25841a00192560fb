#pragma once

#include "match/state/Turn.h"
#include "realtime/room/IProtoObject.h"
#include "words/Grid.h"
#include "words/SimpleBoardSquare.h"

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

class ExecutableBooster;
class GameBoard;
class MoveResult;
enum class GameActionProto : int8_t;
enum class PlayerGameStatusProto : int8_t;

// The state of a match that both devices and its room share. The room's copy is the truth: the devices correct whatever
// they show differently.
class GameState : public IProtoObject {
public:
    // The key under which the room keeps the state.
    static std::string GetGameStateId() { return "GameState"; }

    // Throws if the bytes describe an impossible match. The object then stays as it is.
    void FromBytes(std::span<const uint8_t> bytes) override;
    std::vector<uint8_t> ToBytes() const override;

    // ---- sending the room's state back to the room, with this device's changes ----

    // Called at the end of the player's turn, with a move or without.
    void SendSubmitState(int64_t userId, const GameBoard& board, const MoveResult* moveResult) const;
    // Called after a booster of the player with this id has run to its end on this device.
    void SendActivatedBoosterState(int64_t userId) const;
    void SendPlayerResignedState();

    // Whether a player has resigned or left.
    bool IsAbandoned() const;
    // Whether the state tells the locked tiles and cards, the discarded cards and the size of the hands. Devices with
    // an earlier version of the game leave them out.
    bool HasLockInfo() const { return m_player1HandSize > 0; }
    bool IsPlayer1LocalPlayer() const;
    bool IsPlayer1(int64_t userId) const { return userId == player1Id; }
    PlayerGameStatusProto GetLocalPlayerStatus() const;
    PlayerGameStatusProto GetOpponentPlayerStatus() const;
    const std::vector<std::shared_ptr<ExecutableBooster>>& GetLocalPlayerBooster() const;
    const std::vector<std::shared_ptr<ExecutableBooster>>& GetOpponentPlayerBooster() const;
    int32_t GetLocalPlayerTileBackId() const;
    int32_t GetOpponentPlayerTileBackId() const;
    // Sets the data of the opponent, who is a bot.
    void SetDataForBot(int32_t tileBackId, std::vector<std::shared_ptr<ExecutableBooster>> boosters);

    std::vector<Turn> m_turnsToRun;        // the current one first
    int32_t m_maxTurns = 0;                // of both players together
    int32_t m_currentTurnIndex = 0;        // set by `FromBytes`; `ToBytes` uses the number of turns to run instead
    int64_t m_currentTurnStatedAtTick = 0; // milliseconds of the room's clock
    int64_t m_currentTurnWillEndAtTick = 0;
    int32_t m_tileBagSeed = 0;
    int32_t m_lastTileBagId = 0; // no tile has a higher id
    int64_t player1Id = 0;       // plays the turns 0, 2, 4 …
    int64_t player2Id = 0;
    Grid<SimpleBoardSquare> m_boardLayout; // empty until a device has sent the board
    int64_t m_sender = 0;                  // id of the player whose move or card has led to this state
    PlayerGameStatusProto m_player1Status{};
    PlayerGameStatusProto m_player2Status{};
    int32_t m_player1Score = 0;
    std::vector<std::shared_ptr<Tile>> m_player1Hand; // all tiles that aren't locked on the board
    std::vector<std::shared_ptr<ExecutableBooster>> m_player1Boosters;
    std::vector<int32_t> m_boosterExecutionOrder1; // ids of the played boosters
    int32_t m_player1HandSize = 0;                 // the size to which the hand is filled up; 0 if unknown
    int32_t m_player2Score = 0;
    std::vector<std::shared_ptr<Tile>> m_player2Hand;
    std::vector<std::shared_ptr<ExecutableBooster>> m_player2Boosters;
    std::vector<int32_t> m_boosterExecutionOrder2;
    int32_t m_player2HandSize = 0;
    GameActionProto m_action{}; // what has led to this state
    int32_t m_player1TileBackId = 0;
    int32_t m_player2TileBackId = 0;
    std::string language;                                   // "en", "sv" …
    std::vector<std::shared_ptr<Tile>> m_tileBagFromServer; // what is left to draw after this state

private:
    // The parts of the state that belong to one player.
    struct Side {
        int32_t& score;
        std::vector<std::shared_ptr<Tile>>& hand;
        std::vector<std::shared_ptr<ExecutableBooster>>& boosters;
        std::vector<int32_t>& executionOrder;
        int32_t& handSize;
    };
    Side GetSide(bool player1);

    GameState ReadRoomState() const;
    GameState PrepareNext(int64_t sender, GameActionProto action) const;
};
