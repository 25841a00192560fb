#pragma once

#include "match/board/BoardSquare.h"
#include "match/board/GameBoard.h"
#include "match/flow/GameFlow.h"
#include "match/players/LocalGamePlayer.h"
#include "match/players/OpponentGamePlayer.h"
#include "match/tiles/ActiveLetterTile.h"
#include "match/tiles/PlayerHand.h"
#include "match/tiles/TileBag.h"
#include "platform/objects/World.h"
#include "realtime/room/EmulatedRoomHandler.h"
#include "services/player/TarnwickUser.h"
#include "tests/support/WordData.h"
#include "words/Dictionary.h"

#include <filesystem>
#include <fstream>
#include <map>
#include <string>
#include <vector>

// A room without a server, which keeps the latest broadcast of each key.
class RoomOfTest : public OstrelRTP::EmulatedRoomHandler {
public:
    void Broadcast(const std::string& key, const IProtoObject& broadcast, bool excludeMyself) override
    {
        broadcasts[key] = broadcast.ToBytes();
        EmulatedRoomHandler::Broadcast(key, broadcast, excludeMyself);
    }
    std::optional<OstrelRTP::RoomStatus> GetRoomStatus() const override { return status; }

    std::map<std::string, std::vector<uint8_t>> broadcasts;
    std::optional<OstrelRTP::RoomStatus> status; // who is connected, if a test sets it
};

// A match with its board and both players, player 1 on this device. Nothing runs by itself: the test deals, lays and
// ends turns.
class MatchOfTest {
    // Gives access to protected members of `GameFlow`, which a running match sets by itself.
    struct ProtectedMembers : GameFlow {
        static constexpr auto turn = &ProtectedMembers::m_currentTurn;
        static constexpr auto players = &ProtectedMembers::m_playersInOrder;
        static constexpr auto room = &ProtectedMembers::m_roomHandler;
    };

public:
    static constexpr int64_t LocalId = 11, OpponentId = 22;

    // `words` are the only valid ones. Without any, no dictionary is loaded.
    explicit MatchOfTest(const std::vector<std::string>& words = {})
        : table(SceneObject::Instantiate("match_table")),
          flow(*GameFlow::Instance()),
          board(flow.GetGameBoard()),
          bag(flow.GetTileBag()),
          player(*table.GetComponentInChildren<LocalGamePlayer>()),
          opponent(*table.GetComponentInChildren<OpponentGamePlayer>()),
          hand(player.GetPlayerHand()),
          room(std::make_shared<RoomOfTest>())
    {
        SceneObject::Instantiate("match_popups", &table).SetName("popups");
        for (GamePlayer* seated : std::initializer_list<GamePlayer*>{&player, &opponent}) {
            const auto user = std::make_shared<TarnwickUser>();
            user->userId = seated == &player ? LocalId : OpponentId;
            seated->SetUser(user);
        }
        flow.*ProtectedMembers::players = {player, opponent};
        flow.*ProtectedMembers::room = room;
        GameState& state = flow.GetGameState();
        state.player1Id = LocalId;
        state.player2Id = OpponentId;
        state.language = "en";
        state.m_maxTurns = 10;
        for (int i = 0; i < 10; ++i)
            state.m_turnsToRun.emplace_back(i, i % 2 == 0 ? LocalId : OpponentId);
        BeginTurn(0);
        if (!words.empty()) LoadDictionary(WordData(words));
    }

    void BeginTurn(int index)
    {
        flow.GetGameState().m_currentTurnIndex = index;
        flow.*ProtectedMembers::turn = Turn(index, index % 2 == 0 ? LocalId : OpponentId);
        flow.OnTurnBegin(*flow.GetCurrentTurn());
    }

    // Adds a new tile to the hand of the player on this device.
    ActiveLetterTile& Deal(char16_t letter, int score = 1)
    {
        auto record = std::make_shared<Tile>(letter, score, 0, 0); // the bag sets its id and owner
        bag.GiveTileAnId(*record);
        ActiveLetterTile& tile = bag.InstantiateNewTile(player, record);
        hand.AddToHand(tile);
        return tile;
    }

    // Puts a new tile on the board, as part of the pending move.
    ActiveLetterTile& Lay(int x, int y, char16_t letter, int score = 1)
    {
        ActiveLetterTile& tile = Deal(letter, score);
        hand.RemoveFromHand(tile);
        board.GetSquare(x, y).SetContainedTile(&tile);
        return tile;
    }
    // Puts a new tile on the board, as part of an earlier move.
    ActiveLetterTile& LayLocked(int x, int y, char16_t letter, int score = 1)
    {
        ActiveLetterTile& tile = Lay(x, y, letter, score);
        tile.LockToBoard();
        board.GetSquare(x, y).LockBoardSquare();
        return tile;
    }

    // Returns the state that the match has sent to the room last.
    GameState SentState() const { return *room->GetCurrentState<GameState>(GameState::GetGameStateId()); }

    World world;
    SceneObject& table;
    GameFlow& flow;
    GameBoard& board;
    TileBag& bag;
    LocalGamePlayer& player;
    OpponentGamePlayer& opponent;
    PlayerHand& hand;
    std::shared_ptr<RoomOfTest> room;

private:
    // Writes the files of a dictionary into the world's folder, which stands in for the game's resources meanwhile.
    void LoadDictionary(const WordData& data)
    {
        const std::filesystem::path previousFolder = Resources::Folder();
        Resources::SetFolder(world.DataFolder());
        std::filesystem::create_directories(world.DataFolder() / "Dictionaries");
        std::ofstream(world.DataFolder() / "Dictionaries/tiny", std::ios::binary) << data.graphFile;
        std::ofstream(world.DataFolder() / "Dictionaries/tiny_cache", std::ios::binary) << data.listFile;
        std::ofstream(world.DataFolder() / "Dictionaries/tiny_unsaid"); // empty: bots may lay all words
        flow.GetDictionary().LoadDictionary("tiny", /*loadSolverWordList=*/true);
        Resources::SetFolder(previousFolder);
    }
};
