/*
 * Converts the list of placed tiles to and from a FlatBuffers table, keeping the order of the
 * tiles. A message without a list gives an empty one.
 */
#include "realtime/PlaceTileBroadcast.h"

#include "match/MatchTables.h"
#include "realtime/schema/Tables.h"
#include "realtime/schema/broadcasts_generated.h"

#include <stdexcept>

void PlaceTileBroadcast::FromBytes(std::span<const uint8_t> bytes)
{
    std::vector<PlacedTile> placed;
    if (const auto* tables = ReadTable<PlacedTilesBroadcastProto>(bytes).TilesPlayed())
        for (const PlacedTileProto* table : *tables) {
            placed.push_back({table->X(), table->Y(), FromProto(table->Tile())});
            if (!placed.back().m_tile) throw std::runtime_error("a placed tile is missing");
        }
    // Assigned only after every tile was read, so a message that throws leaves the old list
    // unchanged.
    m_placedTiles = std::move(placed);
}

std::vector<uint8_t> PlaceTileBroadcast::ToBytes() const
{
    flatbuffers::FlatBufferBuilder builder;
    std::vector<flatbuffers::Offset<PlacedTileProto>> placed;
    // Each tile's table is finished before the vector and the outer table, because FlatBuffers
    // can't nest their construction.
    for (const PlacedTile& tile : m_placedTiles)
        placed.push_back(CreatePlacedTileProto(builder, tile.m_x, tile.m_y, ToProto(builder, *tile.m_tile)));
    return FinishTable(builder, CreatePlacedTilesBroadcastProto(builder, builder.CreateVector(placed)));
}
