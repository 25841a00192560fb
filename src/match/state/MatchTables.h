#pragma once

#include "realtime/schema/match_generated.h"
#include "words/SimpleBoardSquare.h"
#include "words/Tile.h"
#include "words/solver/FoundSolution.h"

#include <memory>
#include <vector>

// The match's records as tables of the wire.

flatbuffers::Offset<TileProto> ToProto(flatbuffers::FlatBufferBuilder& builder, const Tile& tile);
flatbuffers::Offset<BoardSquareProto> ToProto(flatbuffers::FlatBufferBuilder& builder, const SimpleBoardSquare& square,
                                              int x, int y);
// Only the tiles and their squares.
flatbuffers::Offset<FoundSolutionProto> ToProto(flatbuffers::FlatBufferBuilder& builder, const FoundSolution& solution);

// These throw when a table claims what no tile or square can be. None for a missing tile and for one without a letter.
std::shared_ptr<Tile> FromProto(const TileProto* table);
SimpleBoardSquare FromProto(const BoardSquareProto& table);
std::shared_ptr<const FoundSolution> FromProto(const FoundSolutionProto& table);

using TileTables = flatbuffers::Vector<flatbuffers::Offset<TileProto>>;
flatbuffers::Offset<TileTables> ToProto(flatbuffers::FlatBufferBuilder& builder,
                                        const std::vector<std::shared_ptr<Tile>>& tiles);
// Without the tiles that have no letter; an absent list is empty.
std::vector<std::shared_ptr<Tile>> FromProto(const TileTables* tables);
