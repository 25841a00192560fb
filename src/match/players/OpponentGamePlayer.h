#pragma once

#include "match/players/GamePlayer.h"

class ActiveLetterTile;
class PlaceTileBroadcast;
class ReturnAllTilesBroadcast;
class ReturnToHandBroadcast;
class ShuffleTilesBroadCast;
class SwapTileInHandBroadcast;
struct Tile;

// The player on the other device. What that player does with the tiles is shown on this screen as well; a move counts
// only once the room's next state contains it.
class OpponentGamePlayer : public GamePlayer {
public:
    // Sets the user whom the match's life cycle has found as the opponent.
    void SetUpPlayer() override;

protected:
    void OnStart() override;

private:
    // Returns null if this player has no such tile.
    ActiveLetterTile* FindOwnTile(const Tile& record) const;

    void RecivedPlacedTileBroadCast(const PlaceTileBroadcast& broadcast);
    void RecivedReturnTileToHand(const ReturnToHandBroadcast& broadcast);
    void RecivedReturnAllTiles(const ReturnAllTilesBroadcast& broadcast);
    void RecievedShuffleTiles(const ShuffleTilesBroadCast& broadcast);
    void RecievedSwapTileInHand(const SwapTileInHandBroadcast& broadcast);
    PUBLISH(OpponentGamePlayer, GamePlayer)
};
