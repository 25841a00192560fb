/*
 * Turns match broadcasts into bytes and back, and checks that their fields come out as they went
 * in. One helper serialises an object and parses the bytes into a new one, so a value can't merely
 * survive from the sender. The second test builds tables that lack the tile, and expects parsing
 * to throw instead of giving a broadcast without one.
 */
#include "match/state/MatchBroadcasts.h"
#include "realtime/schema/Tables.h"
#include "realtime/schema/broadcasts_generated.h"

#include <gtest/gtest.h>

namespace {

template <class T>
T SendAndReceive(const T& broadcast)
{
    T received;
    received.FromBytes(broadcast.ToBytes());
    return received;
}

constexpr int64_t LargeUserId = 7'000'000'000; // more than 32 bits

// The owner needs more than 32 bits: narrowed to an unsigned 32-bit number, 7,000,000,000 would
// come back as 2,705,032,704. The letter lies outside ASCII for a similar reason.
std::shared_ptr<Tile> MakeTile(int id) { return std::make_shared<Tile>(u'Å', /*score=*/4, id, LargeUserId); }

} // namespace

TEST(MatchBroadcasts, ArriveAsTheyWereSent)
{
    PlaceTileBroadcast placed;
    placed.m_placedTiles = {{0, 0, MakeTile(1)}, {8, 3, MakeTile(2)}};
    placed = SendAndReceive(placed);
    ASSERT_EQ(placed.m_placedTiles.size(), 2u);
    EXPECT_EQ(placed.m_placedTiles[0].m_x, 0);
    EXPECT_EQ(placed.m_placedTiles[1].m_x, 8);
    EXPECT_EQ(placed.m_placedTiles[1].m_y, 3);
    EXPECT_EQ(placed.m_placedTiles[1].m_tile->m_owner, LargeUserId);

    ReturnToHandBroadcast returned;
    returned.m_tile = MakeTile(5);
    EXPECT_EQ(SendAndReceive(returned).m_tile->m_letter, u'Å');

    ShuffleTilesBroadCast shuffled;
    EXPECT_TRUE(SendAndReceive(shuffled).m_tiles.empty());
    // The ids are out of order, so a list that came back sorted would fail below.
    shuffled.m_tiles = {MakeTile(3), MakeTile(1), MakeTile(2)};
    shuffled = SendAndReceive(shuffled);
    ASSERT_EQ(shuffled.m_tiles.size(), 3u);
    EXPECT_EQ(shuffled.m_tiles[0]->m_id, 3);
    EXPECT_EQ(shuffled.m_tiles[2]->m_id, 2);

    SwapTileInHandBroadcast swapped;
    swapped.m_tile = MakeTile(6);
    swapped.m_slotToSwapIndex = 4;
    EXPECT_EQ(SendAndReceive(swapped).m_tile->m_id, 6);
    EXPECT_EQ(SendAndReceive(swapped).m_slotToSwapIndex, 4);

    SendEmoteBroadcast emote;
    emote.m_key = "emote.well_played";
    emote.m_sentFromId = LargeUserId;
    EXPECT_EQ(SendAndReceive(emote).m_key, emote.m_key);
    EXPECT_EQ(SendAndReceive(emote).m_sentFromId, emote.m_sentFromId);

    EXPECT_TRUE(ReturnAllTilesBroadcast().ToBytes().empty());
    ReturnAllTilesBroadcast().FromBytes(std::vector<uint8_t>{1, 2, 3}); // must not throw: it has no content
}

TEST(MatchBroadcasts, AreRefusedWithoutTheirTile)
{
    flatbuffers::FlatBufferBuilder builder;
    const auto empty = FinishTable(builder, CreateSingleTileBroadcast(builder));
    EXPECT_THROW(ReturnToHandBroadcast().FromBytes(empty), std::runtime_error);
    EXPECT_THROW(SwapTileInHandBroadcast().FromBytes(empty), std::runtime_error);
    // Three bytes can't even hold the four-byte offset with which a FlatBuffer begins.
    EXPECT_THROW(SendEmoteBroadcast().FromBytes(std::vector<uint8_t>(3, 255)), std::runtime_error);

    // Empties the builder, so that the next buffer starts without the first table.
    builder.Clear();
    const std::vector placed{CreatePlacedTileProto(builder, 1, 1)}; // only a position
    const auto withoutTile = FinishTable(builder, CreatePlacedTilesBroadcastProtoDirect(builder, &placed));
    EXPECT_THROW(PlaceTileBroadcast().FromBytes(withoutTile), std::runtime_error);
}
