/*
 * Turns a booster card into its FlatBuffers table and back, and looks up its definition. When
 * writing, `TargetWriter` turns the targets into a tagged union, and destroyed tiles follow from
 * their records. When reading, `ReadTarget` maps ids and coordinates back to the tiles and squares
 * of the match on this device. Targets that can't be found are left out, whereas coordinates
 * outside the board throw. `m_parentBooster` isn't written, so a card that has been read lacks it.
 */
#include "match/state/ExecutableBooster.h"

#include "match/board/BoardSquare.h"
#include "match/board/BoardWord.h"
#include "match/board/GameBoard.h"
#include "match/flow/GameFlow.h"
#include "match/state/MatchTables.h"
#include "match/tiles/ActiveLetterTile.h"
#include "match/tiles/TileBag.h"
#include "services/boosters/BoosterLoader.h"

#include <optional>
#include <stdexcept>

namespace {

using Builder = flatbuffers::FlatBufferBuilder;
using TargetTable = flatbuffers::Offset<BoosterTargetItemProto>;

flatbuffers::Offset<BoardSquareProto> WriteSquare(Builder& builder, const BoardSquare& square)
{
    return ToProto(builder, square.GetSimpleBoardSquare(), square.GetX(), square.GetY());
}

// Writes a target of any kind. Returns nothing for the kinds that aren't sent. An `ActiveLetterTile` is a tile in play,
// a `Tile` is one that the booster may create.
struct TargetWriter {
    // Children are written into this same builder before the table that refers to them.
    Builder& builder;

    std::optional<TargetTable> operator()(const Ref<ActiveLetterTile>& tile) const
    {
        // An empty reference has no record to send, so the target is skipped.
        if (!tile) return {};
        return OfTile(*tile->GetTile());
    }
    std::optional<TargetTable> operator()(const std::shared_ptr<Tile>& tile) const
    {
        if (!tile) return {};
        return Write(BoosterTargetUnion::TileProto, ToProto(builder, *tile));
    }
    std::optional<TargetTable> operator()(const Ref<BoardSquare>& square) const
    {
        if (!square) return {};
        return Write(BoosterTargetUnion::BoardSquareProto, WriteSquare(builder, *square));
    }
    std::optional<TargetTable> operator()(const std::shared_ptr<const BoardWord>& word) const
    {
        if (!word) return {};
        // The offsets of the finished squares are collected first, because the vector can only be
        // written once no square is still being built.
        std::vector<flatbuffers::Offset<BoardSquareProto>> squares;
        for (const Ref<BoardSquare>& square : word->GetPlayedPositions())
            squares.push_back(WriteSquare(builder, *square));
        return Write(BoosterTargetUnion::BoardWordProto, CreateBoardWordProto(builder, builder.CreateVector(squares)));
    }
    std::optional<TargetTable> operator()(const std::shared_ptr<const FoundSolution>& solution) const
    {
        if (!solution) return {};
        return Write(BoosterTargetUnion::FoundSolutionProto, ToProto(builder, *solution));
    }
    // `std::visit` needs an overload for every kind of target, including the two that aren't sent.
    std::optional<TargetTable> operator()(const Ref<ActiveBoardBlocker>&) const { return {}; }
    std::optional<TargetTable> operator()(const Ref<BoosterCard>&) const { return {}; }

    // Separate from the overload for `Ref`, so that `ToProto` can also write the record of a tile
    // whose scene object is gone.
    TargetTable OfTile(const Tile& tile) const
    {
        return Write(BoosterTargetUnion::ActiveTileProto, ToProto(builder, tile));
    }

private:
    // The tag has to name the type of the table: `ReadTarget` chooses its cast by the tag alone.
    template <class Table>
    TargetTable Write(BoosterTargetUnion type, flatbuffers::Offset<Table> table) const
    {
        return CreateBoosterTargetItemProto(builder, type, table.Union());
    }
};

// `table` describes a square or one tile of a move: both have an X and a Y.
Ref<BoardSquare> FindSquare(const GameBoard& board, const auto& table)
{
    // Checked before `GetSquare`, because the coordinates come from received data.
    if (!board.IsInBounds(table.X(), table.Y())) throw std::runtime_error("a booster's target lies outside the board");
    return board.GetSquare(table.X(), table.Y());
}

// Returns nothing if this match doesn't have the target.
std::optional<BoosterTargetObject> ReadTarget(const GameFlow& match, const BoosterTargetItemProto& table)
{
    // The tag is of no use without a table, and the casts below are dereferenced without another
    // check.
    if (!table.Target()) return {};
    switch (table.Target_type()) {
    case BoosterTargetUnion::ActiveTileProto:
        // Only the id is used. The target becomes this device's own tile in play, not a copy built
        // from the message; an unknown id gives no target.
        if (ActiveLetterTile* tile = match.GetTileBag().GetActiveTileWithId(table.Target_as_ActiveTileProto()->Id()))
            return Ref<ActiveLetterTile>(tile);
        return {};
    case BoosterTargetUnion::TileProto:
        // This kind isn't in play, so a new `Tile` is built from the message instead of being
        // looked up.
        if (auto tile = FromProto(table.Target_as_TileProto())) return tile;
        return {};
    case BoosterTargetUnion::BoardSquareProto:
        return FindSquare(match.GetGameBoard(), *table.Target_as_BoardSquareProto());
    case BoosterTargetUnion::BoardWordProto: {
        std::vector<Ref<BoardSquare>> squares;
        // Without positions the word is still returned, with no squares.
        if (const auto* positions = table.Target_as_BoardWordProto()->PlayedPositions())
            for (const BoardSquareProto* square : *positions)
                squares.push_back(FindSquare(match.GetGameBoard(), *square));
        return std::make_shared<const BoardWord>(std::move(squares));
    }
    case BoosterTargetUnion::FoundSolutionProto: {
        const FoundSolutionProto& solution = *table.Target_as_FoundSolutionProto();
        // The squares that are found are dropped; the loop is there only to check the coordinates
        // before the solution is accepted.
        if (const auto* moves = solution.MovesToPlay())
            for (const MovePairProto* move : *moves)
                FindSquare(match.GetGameBoard(), *move); // throws if the move leaves the board
        return FromProto(solution);
    }
    // A kind that isn't handled here is left out like a target that can't be found.
    default:
        return {};
    }
}

} // namespace

const std::shared_ptr<Booster>& ExecutableBooster::GetBooster()
{
    // Looked up on first use and then kept. A failed lookup isn't remembered, so the next call
    // tries again. The copy keeps changes to this card away from the loader's definition.
    if (!m_booster)
        if (const auto definition = BoosterLoader::Instance()->GetBoosterWithName(m_boosterName))
            m_booster = std::make_shared<Booster>(*definition);
    return m_booster;
}

void ExecutableBooster::KeepTargetAsRecord(ActiveLetterTile& tile)
{
    // Compares against a reference to the same tile and moves it from one list to the other. A
    // tile that isn't a target leaves both lists alone; one that was listed twice is recorded
    // once.
    if (std::erase(m_targets, BoosterTargetObject(Ref(tile))) > 0) m_destroyedTargets.push_back(tile.GetTile());
}

void ExecutableBooster::ClearTargets()
{
    m_targets.clear();
    m_destroyedTargets.clear();
}

flatbuffers::Offset<BoosterProto> ExecutableBooster::ToProto(flatbuffers::FlatBufferBuilder& builder) const
{
    const TargetWriter writer{builder};
    std::vector<TargetTable> targets;
    for (const BoosterTargetObject& target : m_targets)
        if (const auto table = std::visit(writer, target)) targets.push_back(*table);
    // Destroyed tiles come after the remaining targets, so the order can differ from the one in
    // which they were chosen. For targets A, B, C with A destroyed, B, C, A is sent.
    for (const auto& tile : m_destroyedTargets)
        targets.push_back(writer.OfTile(*tile));
    // Strings and vectors must be written before the booster's table is begun. The vector of
    // targets in the call below is also complete by then, as arguments are evaluated first.
    const auto name = builder.CreateString(m_boosterName);
    return CreateBoosterProto(builder, m_id, name, m_activated, m_seed, builder.CreateVector(targets), m_lockedUntil,
                              m_isDiscarded);
}

std::shared_ptr<ExecutableBooster> ExecutableBooster::FromProto(const BoosterProto& table)
{
    auto booster = std::make_shared<ExecutableBooster>();
    if (table.BoosterName()) booster->m_boosterName = table.BoosterName()->str();
    const BoosterLoader* loader = BoosterLoader::Instance();
    // Without a loader the name can't be checked, and the card is read anyway.
    if (loader && !loader->GetBoosterWithName(booster->m_boosterName)) return nullptr;

    booster->m_id = table.Id();
    booster->m_activated = table.Activated();
    booster->m_seed = table.Seed();
    booster->m_lockedUntil = table.LockedUntil();
    booster->m_isDiscarded = table.Discarded();
    const GameFlow* match = GameFlow::Instance();
    // Targets only have a meaning on a board. Before there is one, the card is returned with its
    // other fields and no targets.
    if (match && match->HasGameBoard() && table.Targets())
        for (const BoosterTargetItemProto* target : *table.Targets())
            if (auto found = ReadTarget(*match, *target)) booster->m_targets.push_back(std::move(*found));
    return booster;
}
