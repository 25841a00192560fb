#pragma once

#include "realtime/schema/match_generated.h"
#include "words/SimpleBoardSquare.h"
#include "words/Tile.h"
#include "words/solver/FoundSolution.h"

#include <memory>
#include <vector>

// These functions convert the records of a match into tables of the wire format, and back.

flatbuffers::Offset<TileProto> ToProto(flatbuffers::FlatBufferBuilder& builder, const Tile& tile);
flatbuffers::Offset<BoardSquareProto> ToProto(flatbuffers::FlatBufferBuilder& builder, const SimpleBoardSquare& square,
                                              int x, int y);
// Writes the tiles and their squares only, not the expected score.
flatbuffers::Offset<FoundSolutionProto> ToProto(flatbuffers::FlatBufferBuilder& builder, const FoundSolution& solution);

// These throw if a table describes an impossible tile or square. A tile that is missing or has no letter is null.
std::shared_ptr<Tile> FromProto(const TileProto* table);
SimpleBoardSquare FromProto(const BoardSquareProto& table);
std::shared_ptr<const FoundSolution> FromProto(const FoundSolutionProto& table);

using TileTables = flatbuffers::Vector<flatbuffers::Offset<TileProto>>;
flatbuffers::Offset<TileTables> ToProto(flatbuffers::FlatBufferBuilder& builder,
                                        const std::vector<std::shared_ptr<Tile>>& tiles);
// Leaves out tiles without a letter. Returns an empty list if there is no table.
std::vector<std::shared_ptr<Tile>> FromProto(const TileTables* tables);
