/*
 * Builds a FlatBuffers table and reads it back whole, cut and damaged. It guards the number of a
 * union member, which is part of the format, and the rule that `ReadTable` reports unusable bytes
 * with a `std::runtime_error`.
 */
#include "realtime/schema/Tables.h"
#include "realtime/schema/broadcasts_generated.h"
#include "realtime/schema/end_state_generated.h"
#include "realtime/schema/match_generated.h"
#include "realtime/schema/room_generated.h"

#include <gtest/gtest.h>

namespace {

// Not 0, which a missing number reads as by default, so a lost owner is noticed.
constexpr int64_t Owner = 42;

// A booster whose target is a tile on the screen.
std::vector<uint8_t> BoosterBytes()
{
    flatbuffers::FlatBufferBuilder builder;
    // FlatBuffers can't nest tables under construction, so the tile is finished first, then its
    // target, then the booster.
    auto tile = CreateTileProtoDirect(builder, /*Id=*/7, "Å", /*Score=*/8, Owner);
    std::vector targets{CreateBoosterTargetItemProto(builder, BoosterTargetUnion::ActiveTileProto, tile.Union())};
    return FinishTable(
        builder, CreateBoosterProtoDirect(builder, /*Id=*/0, "freeze", /*Activated=*/false, /*Seed=*/0, &targets));
}

} // namespace

TEST(Tables, ScreenTileTargetKeepsItsOwner)
{
    // The table is read in place, so the bytes must live as long as it does.
    auto bytes = BoosterBytes();
    const auto& booster = ReadTable<BoosterProto>(bytes);
    const auto* target = booster.Targets()->Get(0);
    EXPECT_EQ(static_cast<int>(target->Target_type()), 3)
        << "the type has another number, which released clients don't know";
    EXPECT_EQ(target->Target_as_ActiveTileProto()->Letter()->str(), "Å");
    EXPECT_EQ(target->Target_as_ActiveTileProto()->Owner(), Owner);
}

TEST(Tables, DamagedBytesAreAnErrorOrSafeToRead)
{
    auto whole = BoosterBytes();
    EXPECT_THROW(ReadTable<BoosterProto>({}), std::runtime_error);
    EXPECT_THROW(ReadTable<BoosterProto>(std::span(whole).first(whole.size() / 2)), std::runtime_error);
    // Reads all that can be reached after damage to any one byte. The sanitizers notice a read outside the bytes.
    for (size_t at = 0; at < whole.size(); ++at) {
        // A fresh copy in each round keeps the damage to one byte.
        auto damaged = whole;
        damaged[at] ^= 0xFF;
        try {
            const auto& booster = ReadTable<BoosterProto>(damaged);
            for (const auto* target : *booster.Targets())
                if (const auto* tile = target->Target_as_ActiveTileProto()) (void)(tile->Owner() + tile->Score());
        } catch (const std::runtime_error&) {
        }
    }
}
