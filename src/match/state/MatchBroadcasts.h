#pragma once

#include "realtime/room/IProtoObject.h"
#include "words/Tile.h"

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

// For the parameter `excludeMyself` of `IRoomHandler::Broadcast`.
inline constexpr bool OnlyToOpponent = true;

// Messages from one device to the other while its player acts. They only let both screens show the same: what counts is
// the match's state, which follows. The key of each message is its class name. Emotes go to both players, all others
// only to the other player.

// Tells where all pending tiles lie.
class PlaceTileBroadcast : public IProtoObject {
public:
    struct PlacedTile {
        int32_t m_x = 0;
        int32_t m_y = 0;
        std::shared_ptr<Tile> m_tile;
    };

    static std::string GetPlaceTileBroadCastId() { return "PlaceTileBroadcast"; }
    void FromBytes(std::span<const uint8_t> bytes) override;
    std::vector<uint8_t> ToBytes() const override;

    std::vector<PlacedTile> m_placedTiles;
};

// The player has returned one tile to the hand.
class ReturnToHandBroadcast : public IProtoObject {
public:
    static std::string GetReturnToHandBroadcastId() { return "ReturnToHandBroadcast"; }
    void FromBytes(std::span<const uint8_t> bytes) override;
    std::vector<uint8_t> ToBytes() const override;

    std::shared_ptr<Tile> m_tile;
};

// The player has returned all pending tiles to the hand. The message has no data.
class ReturnAllTilesBroadcast : public IProtoObject {
public:
    static std::string GetReturnAllTilesBroadcastId() { return "ReturnAllTilesBroadcast"; }
    void FromBytes(std::span<const uint8_t> bytes) override {}
    std::vector<uint8_t> ToBytes() const override { return {}; }
};

// The player has shuffled the hand.
class ShuffleTilesBroadCast : public IProtoObject {
public:
    static std::string GetShuffleTilesBroadCastId() { return "ShuffleTilesBroadCast"; }
    void FromBytes(std::span<const uint8_t> bytes) override;
    std::vector<uint8_t> ToBytes() const override;

    std::vector<std::shared_ptr<Tile>> m_tiles; // the whole hand in its new order
};

// The player has moved one tile within the hand.
class SwapTileInHandBroadcast : public IProtoObject {
public:
    static std::string GetSwapTileBroadCastId() { return "SwapTileInHandBroadcast"; }
    void FromBytes(std::span<const uint8_t> bytes) override;
    std::vector<uint8_t> ToBytes() const override;

    std::shared_ptr<Tile> m_tile;
    int32_t m_slotToSwapIndex = 0; // the slot in which the tile is now
};

// Goes to both players: the sender's device, too, shows the emote only when the message arrives.
class SendEmoteBroadcast : public IProtoObject {
public:
    static std::string GetSendEmoteBroadcastId() { return "SendEmoteBroadcast"; }
    void FromBytes(std::span<const uint8_t> bytes) override;
    std::vector<uint8_t> ToBytes() const override;

    std::string m_key; // of the emote's text
    int64_t m_sentFromId = 0;
};

// What a player does with a booster card before it is played. The game never sends these.
class BoosterBroadcast : public IProtoObject {
public:
    void FromBytes(std::span<const uint8_t> bytes) override;
    std::vector<uint8_t> ToBytes() const override;

    std::string m_name;
};
class BoosterToolTipBroadcast : public BoosterBroadcast {
public:
    std::string GetBoosterToolTipBroadcastId() const { return "BoosterToolTipBroadcast"; }
};
class BoosterBeingDragged : public BoosterBroadcast {
public:
    std::string GetBoosterToolTipBroadcastId() const { return "BoosterBeingDragged"; }
};
class BoosterReturnedToHand : public BoosterBroadcast {
public:
    std::string GetBoosterToolTipBroadcastId() const { return "BoosterReturnedToHand"; }
};
