#pragma once

#include "match/players/GamePlayer.h"

class ActiveLetterTile;
class PlaceTileBroadcast;
class ReturnAllTilesBroadcast;
class ReturnToHandBroadcast;
class ShuffleTilesBroadCast;
class SwapTileInHandBroadcast;
struct Tile;

// The other player. Shows on this screen what the player does with the tiles on the other device; only the room's next
// state makes a move of it.
class OpponentGamePlayer : public GamePlayer {
public:
    // Takes the user that the life cycle has found as the opponent.
    void SetUpPlayer() override;

protected:
    void OnStart() override;

private:
    // Null for a tile that isn't this player's to move.
    ActiveLetterTile* FindOwnTile(const Tile& record) const;

    void RecivedPlacedTileBroadCast(const PlaceTileBroadcast& broadcast);
    void RecivedReturnTileToHand(const ReturnToHandBroadcast& broadcast);
    void RecivedReturnAllTiles(const ReturnAllTilesBroadcast& broadcast);
    void RecievedShuffleTiles(const ShuffleTilesBroadCast& broadcast);
    void RecievedSwapTileInHand(const SwapTileInHandBroadcast& broadcast);
    PUBLISH(OpponentGamePlayer, GamePlayer)
};
