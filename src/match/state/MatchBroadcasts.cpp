/*
 * Writes and reads the short messages that show one player's actions on the other device. Each
 * `ToBytes` here builds one FlatBuffers table, and the matching `FromBytes` replaces the object's
 * fields with what that table holds. A single tile that a message is about must be present, or
 * reading throws; a missing text or list just reads as empty.
 */
#include "match/state/MatchBroadcasts.h"

#include "match/state/MatchTables.h"
#include "realtime/schema/Tables.h"
#include "realtime/schema/broadcasts_generated.h"

#include <stdexcept>

namespace {

// Throws if there is no tile, since the message means nothing without it.
std::shared_ptr<Tile> ReadTile(const TileProto* table)
{
    // Null stands for a missing table as well as for a tile without a letter, so both are refused.
    auto tile = FromProto(table);
    if (!tile) throw std::runtime_error("the broadcast's tile is missing");
    return tile;
}

std::string ReadText(const flatbuffers::String* text) { return text ? text->str() : ""; }

} // namespace

void PlaceTileBroadcast::FromBytes(std::span<const uint8_t> bytes)
{
    // Collected apart from the member, so that one bad tile leaves the old list whole instead of
    // half replaced.
    std::vector<PlacedTile> placed;
    if (const auto* tables = ReadTable<PlacedTilesBroadcastProto>(bytes).TilesPlayed())
        for (const PlacedTileProto* table : *tables)
            placed.push_back({table->X(), table->Y(), ReadTile(table->Tile())});
    m_placedTiles = std::move(placed);
}

std::vector<uint8_t> PlaceTileBroadcast::ToBytes() const
{
    flatbuffers::FlatBufferBuilder builder;
    std::vector<flatbuffers::Offset<PlacedTileProto>> placed;
    // `ToProto` runs as an argument, so the tile's table is finished before that of the placed
    // tile begins. It needs an `m_tile` that isn't null.
    for (const PlacedTile& tile : m_placedTiles)
        placed.push_back(CreatePlacedTileProto(builder, tile.m_x, tile.m_y, ToProto(builder, *tile.m_tile)));
    return FinishTable(builder, CreatePlacedTilesBroadcastProto(builder, builder.CreateVector(placed)));
}

void ReturnToHandBroadcast::FromBytes(std::span<const uint8_t> bytes)
{
    m_tile = ReadTile(ReadTable<SingleTileBroadcast>(bytes).Tile());
}

std::vector<uint8_t> ReturnToHandBroadcast::ToBytes() const
{
    flatbuffers::FlatBufferBuilder builder;
    return FinishTable(builder, CreateSingleTileBroadcast(builder, ToProto(builder, *m_tile)));
}

void ShuffleTilesBroadCast::FromBytes(std::span<const uint8_t> bytes)
{
    m_tiles = FromProto(ReadTable<ShuffleTilesBroadcastProto>(bytes).Tiles());
}

std::vector<uint8_t> ShuffleTilesBroadCast::ToBytes() const
{
    flatbuffers::FlatBufferBuilder builder;
    flatbuffers::Offset<TileTables> tiles; // left out for an empty hand
    // An offset that was never set makes FlatBuffers omit the field, and `FromBytes` turns the
    // absent list back into an empty hand.
    if (!m_tiles.empty()) tiles = ToProto(builder, m_tiles);
    return FinishTable(builder, CreateShuffleTilesBroadcastProto(builder, tiles));
}

void SwapTileInHandBroadcast::FromBytes(std::span<const uint8_t> bytes)
{
    const auto& table = ReadTable<SwapTileInHandBroadcastProto>(bytes);
    // If this throws, the slot keeps its old value too, so tile and slot still belong together.
    m_tile = ReadTile(table.Tile());
    m_slotToSwapIndex = table.SlotToSwapIndex();
}

std::vector<uint8_t> SwapTileInHandBroadcast::ToBytes() const
{
    flatbuffers::FlatBufferBuilder builder;
    return FinishTable(builder,
                       CreateSwapTileInHandBroadcastProto(builder, ToProto(builder, *m_tile), m_slotToSwapIndex));
}

void SendEmoteBroadcast::FromBytes(std::span<const uint8_t> bytes)
{
    const auto& table = ReadTable<SendEmoteBroadcastProto>(bytes);
    m_key = ReadText(table.Key());
    m_sentFromId = table.SendFromId();
}

std::vector<uint8_t> SendEmoteBroadcast::ToBytes() const
{
    flatbuffers::FlatBufferBuilder builder;
    return FinishTable(builder, CreateSendEmoteBroadcastProto(builder, builder.CreateString(m_key), m_sentFromId));
}

void BoosterBroadcast::FromBytes(std::span<const uint8_t> bytes)
{
    // Serves the three derived messages as well; they differ only in their ids, which aren't part
    // of these bytes.
    m_name = ReadText(ReadTable<BoosterBroadcastProto>(bytes).Name());
}

std::vector<uint8_t> BoosterBroadcast::ToBytes() const
{
    flatbuffers::FlatBufferBuilder builder;
    return FinishTable(builder, CreateBoosterBroadcastProto(builder, builder.CreateString(m_name)));
}
