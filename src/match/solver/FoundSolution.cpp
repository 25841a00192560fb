/*
 * Converts a solution's moves to and from their FlatBuffers tables, keeping their order.
 */
#include "match/solver/FoundSolution.h"

#include "realtime/schema/match_generated.h"

flatbuffers::Offset<FoundSolutionProto> FoundSolution::ToProto(flatbuffers::FlatBufferBuilder& builder) const
{
    std::vector<flatbuffers::Offset<MovePairProto>> moves;
    // The move tables must be complete before the solution's table is begun, since FlatBuffers
    // doesn't allow tables to be built inside one another.
    for (const auto& move : m_movesToPlay)
        moves.push_back(CreateMovePairProto(builder, move.m_tileId, move.m_x, move.m_y));
    return CreateFoundSolutionProto(builder, builder.CreateVector(moves));
}

FoundSolution FoundSolution::FromProto(const FoundSolutionProto& proto)
{
    std::vector<MovePair> moves;
    // An absent vector reads as null and gives a solution without moves.
    if (proto.MovesToPlay())
        for (const auto* move : *proto.MovesToPlay())
            moves.push_back({move->Id(), move->X(), move->Y()});
    return FoundSolution(std::move(moves));
}
