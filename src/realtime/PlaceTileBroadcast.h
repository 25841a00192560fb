/*
 * Holds tiles with their positions as a message that can be sent; reading one replaces the whole
 * list.
 */
#pragma once

#include "match/IProtoObject.h"
#include "match/Tile.h"

#include <memory>
#include <string>

// Where the pending tiles of the player's move lie.
class PlaceTileBroadcast : public IProtoObject {
public:
    struct PlacedTile {
        int32_t m_x = 0;
        int32_t m_y = 0;
        // Must not be null when `ToBytes` is called; `FromBytes` rejects a message that lacks it.
        std::shared_ptr<Tile> m_tile;
    };

    static std::string GetPlaceTileBroadCastId() { return "PlaceTileBroadcast"; }
    void FromBytes(std::span<const uint8_t> bytes) override;
    std::vector<uint8_t> ToBytes() const override;

    std::vector<PlacedTile> m_placedTiles;
};
