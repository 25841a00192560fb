/*
 * Converts a match's state into bytes of the wire format and back. Reading passes the fields
 * through small helpers that throw on impossible values, and fills a temporary state that replaces
 * the object only at the end, so a refused message leaves the object as it was. Writing does the
 * reverse without checks and derives the number of the current turn from the turns left to run.
 * Both directions must agree on that number.
 */
#include "match/board/GameBoard.h"
#include "match/flow/GameFlow.h"
#include "match/state/ExecutableBooster.h"
#include "match/state/GameState.h"
#include "match/state/MatchTables.h"
#include "platform/log/Debug.h"
#include "realtime/schema/Tables.h"

#include <stdexcept>

namespace {

// Limits that no real match reaches. A state beyond them is refused before memory is allocated for it.
constexpr int32_t MostTurns = 1000;
constexpr size_t MostTilesOfHand = 60;
constexpr size_t MostTilesInBag = 1000;
constexpr size_t MostBoosters = 60;
constexpr size_t MostPlayedBoosters = 200;
constexpr size_t MostTargets = 100;              // of one booster; the board has fewer squares
constexpr int64_t LatestTick = int64_t{1} << 52; // sums of such times can't overflow

// Throws with the text `fault` unless the condition `fits`.
void Require(bool fits, const char* fault)
{
    // Arguments are evaluated before the call, so a check on an optional vector has to test for
    // null inside its own condition, as in `!tables || tables->size() <= most`.
    if (!fits) throw std::runtime_error(std::string("match state refused: ") + fault);
}

Grid<SimpleBoardSquare> ReadBoard(const GameStateProto& table)
{
    constexpr int LongestLine = BoardTemplate::LongestLine;
    const int32_t width = table.XLength(), height = table.YLength();
    // Either both sides are 0, as in a state without a board, or neither is: 0 by 5 is refused.
    // This runs before the grid is made, so a huge size is never allocated.
    Require(width >= 0 && width <= LongestLine && height >= 0 && height <= LongestLine && (width > 0) == (height > 0),
            "no board has that size");
    Grid<SimpleBoardSquare> board(width, height);
    // The comparison applies only if a match with a board is running, and an empty layout skips it
    // in any case.
    if (const GameFlow* match = GameFlow::Instance(); match && width * height > 0 && match->HasGameBoard())
        Require(width == match->GetGameBoard().Width() && height == match->GetGameBoard().Height(),
                "its board has another size");
    if (!table.BoardLayout()) return {};
    for (const BoardSquareProto* square : *table.BoardLayout()) {
        // Has to come before the access below, which uses the coordinates as indexes. Squares that
        // the table doesn't list keep their default values, and of two entries for one square the
        // later wins.
        Require(board.Contains(square->X(), square->Y()), "a square lies outside the board");
        const SimpleBoardSquare& read = board(square->X(), square->Y()) = FromProto(*square);
        // `FromProto` lets the id -1 through, but a tile in a match's state needs a real one.
        Require(!read.m_filledWith || read.m_filledWith->m_id >= 0, "a tile has no id");
    }
    return board;
}

int64_t ReadTick(int64_t tick)
{
    Require(tick > -LatestTick && tick < LatestTick, "no clock shows that time");
    return tick;
}

std::vector<std::shared_ptr<Tile>> ReadTiles(const TileTables* tables, size_t most)
{
    Require(!tables || tables->size() <= most, "nobody has so many tiles");
    // Tiles without a letter are dropped here, so the result can be shorter than the table and
    // holds no null pointer for the loop below.
    std::vector<std::shared_ptr<Tile>> tiles = FromProto(tables);
    for (const auto& tile : tiles)
        Require(tile->m_id >= 0, "a tile has no id");
    return tiles;
}

int32_t ReadHandSize(int32_t size)
{
    Require(size >= 0 && size <= static_cast<int32_t>(MostTilesOfHand), "no hand has that size");
    return size;
}

std::vector<std::shared_ptr<ExecutableBooster>>
ReadBoosters(const flatbuffers::Vector<flatbuffers::Offset<BoosterProto>>* tables)
{
    Require(!tables || tables->size() <= MostBoosters, "nobody has so many boosters");
    std::vector<std::shared_ptr<ExecutableBooster>> boosters;
    if (!tables) return boosters;
    for (const BoosterProto* table : *tables) {
        // Checked before the conversion, so that `ExecutableBooster::FromProto` never gets a
        // longer list.
        Require(!table->Targets() || table->Targets()->size() <= MostTargets, "nobody can choose so many targets");
        if (auto booster = ExecutableBooster::FromProto(*table)) boosters.push_back(std::move(booster));
    }
    return boosters;
}

std::vector<int32_t> ReadOrder(const flatbuffers::Vector<int32_t>* ids)
{
    Require(!ids || ids->size() <= MostPlayedBoosters, "nobody has played so many boosters");
    return ids ? std::vector<int32_t>(ids->begin(), ids->end()) : std::vector<int32_t>();
}

template <class Enum>
Enum ReadEnumerator(Enum value, Enum last)
{
    // The wire carries plain numbers, so a value outside the enumeration can arrive; `Enum{}` is
    // the one with the number 0.
    Require(value >= Enum{} && value <= last, "a status or an action is unknown");
    return value;
}

flatbuffers::Offset<flatbuffers::Vector<flatbuffers::Offset<BoosterProto>>>
WriteBoosters(flatbuffers::FlatBufferBuilder& builder, const std::vector<std::shared_ptr<ExecutableBooster>>& boosters)
{
    std::vector<flatbuffers::Offset<BoosterProto>> tables;
    // Each booster's table has to be finished before the vector that refers to it is begun.
    for (const auto& booster : boosters)
        tables.push_back(booster->ToProto(builder));
    return builder.CreateVector(tables);
}

} // namespace

void GameState::FromBytes(std::span<const uint8_t> bytes)
{
    const auto& table = ReadTable<GameStateProto>(bytes);
    GameState read;
    read.m_currentTurnStatedAtTick = ReadTick(table.CurrentTurnStartedAtTick());
    read.m_currentTurnWillEndAtTick = ReadTick(table.CurrentTurnWillEndAtTick());
    read.player1Id = table.Player1Id();
    read.player2Id = table.Player2Id();
    read.m_player1TileBackId = table.Player1TileBackId();
    read.m_player2TileBackId = table.Player2TileBackId();

    read.m_maxTurns = table.MaxTurns();
    // Comes before the check of the turn index, which uses this number as its upper limit.
    Require(read.m_maxTurns >= 0 && read.m_maxTurns <= MostTurns, "no match has so many turns");
    // After the last turn, the index is one higher than that of the last turn.
    Require(table.CurrentTurnIndex() >= 1 && table.CurrentTurnIndex() <= read.m_maxTurns + 1,
            "the match has no such turn");
    // With 20 turns, a stated turn of 3 gives the index 2, and the loop adds the turns 2 to 19,
    // which are 18. A stated turn of 21 gives the index 20 and no turns: the match is over.
    read.m_currentTurnIndex = table.CurrentTurnIndex() - 1; // the room counts from 1
    for (int32_t i = read.m_currentTurnIndex; i < read.m_maxTurns; ++i)
        read.m_turnsToRun.emplace_back(i, i % 2 == 0 ? read.player1Id : read.player2Id);

    read.m_tileBagSeed = table.TileBagSeed();
    read.m_lastTileBagId = table.LastTileBagId();
    Require(read.m_lastTileBagId >= 0 && read.m_lastTileBagId <= Tile::LargestId, "no bag has so many tiles");
    read.m_boardLayout = ReadBoard(table);
    read.m_sender = table.Sender();
    read.m_action = ReadEnumerator(table.Action(), GameActionProto::MAX);
    read.m_player1Status = ReadEnumerator(table.Player1Status(), PlayerGameStatusProto::MAX);
    read.m_player2Status = ReadEnumerator(table.Player2Status(), PlayerGameStatusProto::MAX);
    read.m_player1Score = table.Player1Score();
    read.m_player1Hand = ReadTiles(table.Player1Hand(), MostTilesOfHand);
    read.m_player1Boosters = ReadBoosters(table.Player1Boosters());
    read.m_boosterExecutionOrder1 = ReadOrder(table.BoosterExecutionOrder1());
    read.m_player2Score = table.Player2Score();
    read.m_player2Hand = ReadTiles(table.Player2Hand(), MostTilesOfHand);
    read.m_player2Boosters = ReadBoosters(table.Player2Boosters());
    read.m_boosterExecutionOrder2 = ReadOrder(table.BoosterExecutionOrder2());
    if (table.Language()) read.language = table.Language()->str();
    read.m_tileBagFromServer = ReadTiles(table.TileBag(), MostTilesInBag);
    read.m_player1HandSize = ReadHandSize(table.Player1HandSize());
    read.m_player2HandSize = ReadHandSize(table.Player2HandSize());
    *this = std::move(read);
}

std::vector<uint8_t> GameState::ToBytes() const
{
    flatbuffers::FlatBufferBuilder builder(16 * 1024);
    std::vector<flatbuffers::Offset<BoardSquareProto>> squares;
    squares.reserve(static_cast<size_t>(m_boardLayout.Width()) * m_boardLayout.Height());
    // Each square carries its own coordinates, so the reader doesn't depend on this order.
    for (int x = 0; x < m_boardLayout.Width(); ++x)
        for (int y = 0; y < m_boardLayout.Height(); ++y)
            squares.push_back(ToProto(builder, m_boardLayout(x, y), x, y));
    // FlatBuffers can't build one object inside another: all vectors and strings have to be
    // finished before `CreateGameStateProto` begins its table.
    const auto board = builder.CreateVector(squares);
    const auto hand1 = ToProto(builder, m_player1Hand);
    const auto boosters1 = WriteBoosters(builder, m_player1Boosters);
    const auto order1 = builder.CreateVector(m_boosterExecutionOrder1);
    const auto hand2 = ToProto(builder, m_player2Hand);
    const auto boosters2 = WriteBoosters(builder, m_player2Boosters);
    const auto order2 = builder.CreateVector(m_boosterExecutionOrder2);
    const auto bag = ToProto(builder, m_tileBagFromServer);
    const auto languageText = builder.CreateString(language);

    // The room counts turns from 1. `m_currentTurnIndex` doesn't tell the turn here, since senders leave it as it was.
    const int32_t currentTurn = m_maxTurns - static_cast<int32_t>(m_turnsToRun.size()) + 1;
    // The arguments go by position, so swapping two of the same type, such as the players' ids,
    // would still compile. With 18 of 20 turns left to run, `currentTurn` is 3, which `FromBytes`
    // turns back into the index 2.
    auto bytes = FinishTable(
        builder,
        CreateGameStateProto(builder, currentTurn, m_maxTurns, m_currentTurnStatedAtTick, m_currentTurnWillEndAtTick,
                             m_tileBagSeed, player1Id, player2Id, m_boardLayout.Width(), m_boardLayout.Height(), board,
                             m_sender, m_player1Status, m_player2Status, m_lastTileBagId, m_player1Score, hand1,
                             boosters1, order1, m_player2Score, hand2, boosters2, order2, m_action, m_player1TileBackId,
                             m_player2TileBackId, languageText, bag, m_player1HandSize, m_player2HandSize));
    // Counts 1000 bytes to the unit: 2500 bytes are logged as 2.500000.
    Debug::LogFormat("Size of data: {0}Kb", {std::to_string(static_cast<double>(bytes.size()) / 1000)});
    return bytes;
}
