/*
 * Translates tiles, board squares and found solutions between the game's own records and
 * FlatBuffers tables. The functions for squares and for lists of tiles rest on those for a single
 * tile, which set the rule that a tile without a letter counts as none. Writing takes the records
 * as they are, whereas reading rejects impossible ids and blockers and clears flags that
 * contradict the tile.
 */
#include "match/state/MatchTables.h"

#include "words/Letters.h"

#include <stdexcept>

flatbuffers::Offset<TileProto> ToProto(flatbuffers::FlatBufferBuilder& builder, const Tile& tile)
{
    // The text has to be finished before the tile's table begins, since FlatBuffers can't nest
    // them.
    const auto letter = builder.CreateString(Letters::ToText(tile.m_letter));
    return CreateTileProto(builder, tile.m_id, letter, tile.m_score, tile.m_owner, tile.m_blockedUntil, tile.m_burnsAt);
}

std::shared_ptr<Tile> FromProto(const TileProto* table)
{
    // A missing table, a missing text and a result of 0 from `FirstLetter` all lead to null. This
    // comes before the check of the id, so a tile without a letter is dropped whatever its id.
    const char16_t letter = table && table->Letter() ? Letters::FirstLetter(table->Letter()->string_view()) : 0;
    if (letter == 0) return nullptr;
    constexpr int32_t NoId = -1;
    // -1 is allowed here for a tile without an id; `ReadBoard` and `ReadTiles` refuse it for the
    // match's state.
    if (table->Id() < NoId || table->Id() > Tile::LargestId) throw std::runtime_error("a tile has an impossible id");
    auto tile = std::make_shared<Tile>(letter, table->Score(), table->Id(), table->Owner());
    tile->m_blockedUntil = table->BlockedUntil();
    tile->m_burnsAt = table->BurnsAt();
    return tile;
}

flatbuffers::Offset<BoardSquareProto> ToProto(flatbuffers::FlatBufferBuilder& builder, const SimpleBoardSquare& square,
                                              int x, int y)
{
    flatbuffers::Offset<TileProto> filledWith;
    // For an empty square the offset stays unset, which leaves the field out, and `FromProto`
    // reads it back as null.
    if (square.m_filledWith) filledWith = ToProto(builder, *square.m_filledWith);
    return CreateBoardSquareProto(builder, x, y, square.m_blocked, square.m_filled, square.m_locked,
                                  square.m_startSquare, square.m_letterMultiplier, square.m_wordMultiplier, filledWith,
                                  square.m_bonusUsed, square.m_blockedUntil);
}

SimpleBoardSquare FromProto(const BoardSquareProto& table)
{
    constexpr int32_t IceBlock = 2; // 0 is no blocker, 1 a stone
    SimpleBoardSquare square;
    square.m_blocked = table.Blocked();
    if (square.m_blocked < 0 || square.m_blocked > IceBlock)
        throw std::runtime_error("a square has an unknown blocker");
    // Only ice takes its time from the table; for a stone the square's default stays.
    if (square.m_blocked == IceBlock) square.m_blockedUntil = table.BlockedUntil();
    square.m_bonusUsed = table.BonusUsed();
    square.m_filledWith = FromProto(table.FilledWith());
    // Needs `m_filledWith` from the line above. A square marked as filled whose tile has no letter
    // becomes unfilled and unlocked, so neither flag is set without a tile.
    square.m_filled = table.Filled() && square.m_filledWith;
    square.m_locked = table.Locked() && square.m_filledWith;
    square.m_letterMultiplier = table.LetterMultiplier();
    square.m_wordMultiplier = table.WordMultiplier();
    square.m_startSquare = table.StartSquare();
    return square;
}

flatbuffers::Offset<FoundSolutionProto> ToProto(flatbuffers::FlatBufferBuilder& builder, const FoundSolution& solution)
{
    std::vector<flatbuffers::Offset<MovePairProto>> moves;
    for (int i = 0; i < solution.GetNumTilesToUse(); ++i) {
        const FoundSolution::MovePair& move = solution.GetMoveAtIndex(i);
        moves.push_back(CreateMovePairProto(builder, move.m_tileId, move.m_x, move.m_y));
    }
    return CreateFoundSolutionProto(builder, builder.CreateVector(moves));
}

std::shared_ptr<const FoundSolution> FromProto(const FoundSolutionProto& table)
{
    std::vector<FoundSolution::MovePair> moves;
    if (table.MovesToPlay())
        for (const MovePairProto* move : *table.MovesToPlay())
            moves.push_back({move->Id(), move->X(), move->Y()});
    return std::make_shared<FoundSolution>(std::move(moves));
}

flatbuffers::Offset<TileTables> ToProto(flatbuffers::FlatBufferBuilder& builder,
                                        const std::vector<std::shared_ptr<Tile>>& tiles)
{
    std::vector<flatbuffers::Offset<TileProto>> tables;
    tables.reserve(tiles.size());
    for (const auto& tile : tiles)
        tables.push_back(ToProto(builder, *tile));
    return builder.CreateVector(tables);
}

std::vector<std::shared_ptr<Tile>> FromProto(const TileTables* tables)
{
    std::vector<std::shared_ptr<Tile>> tiles;
    if (!tables) return tiles;
    tiles.reserve(tables->size());
    // Of seven tables, two without a letter leave five tiles, still in their order.
    for (const TileProto* table : *tables)
        if (auto tile = FromProto(table)) tiles.push_back(std::move(tile));
    return tiles;
}
