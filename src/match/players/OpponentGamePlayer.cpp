/*
 * Shows the opponent's handling of tiles while it happens, by applying the room's broadcasts to
 * this device's board and hand. This is only a preview: when a turn ends, `GameFlow::ChangeTurns`
 * corrects tiles, hands and score by the room's state, so a message that is ignored here does no
 * lasting harm. Laying tiles and returning all of them require the opponent's turn to be open; the
 * other messages are applied at any time.
 */
#include "match/players/OpponentGamePlayer.h"

#include "match/board/BoardSquare.h"
#include "match/board/GameBoard.h"
#include "match/flow/GameFlow.h"
#include "match/state/MatchBroadcasts.h"
#include "match/tiles/ActiveLetterTile.h"
#include "match/tiles/PlayerHand.h"
#include "match/tiles/TileBag.h"
#include "realtime/room/IRoomHandler.h"
#include "realtime/states/RtpLifeCycleHandler.h"
#include "services/RtpHost.h"
#include "services/player/TarnwickUser.h"
#include "services/player/UserMethods.h"

REGISTER_COMPONENT(OpponentGamePlayer)

void OpponentGamePlayer::SetUpPlayer()
{
    const auto* host = OstrelRTP::RtpHost::Instance();
    const auto lifeCycle = host ? host->GetActiveLifeCycleHandler() : nullptr;
    m_user = lifeCycle ? std::dynamic_pointer_cast<TarnwickUser>(lifeCycle->GetOpponent()) : nullptr;
    if (m_user) return;
    // The backend hasn't sent the opponent's data. The match needs only the id, which its state has.
    const GameState& state = GameFlow::Instance()->GetGameState();
    const auto player = UserMethods::Player();
    m_user = std::make_shared<TarnwickUser>();
    // If the ids are 7 and 9 and this device's player is 7, the opponent becomes 9. Without a
    // player on this device, `player1Id` is used.
    m_user->userId = player && player->userId == state.player1Id ? state.player2Id : state.player1Id;
}

void OpponentGamePlayer::OnStart()
{
    using Self = OpponentGamePlayer;
    OstrelRTP::IRoomHandler& room = GameFlow::Instance()->GetRoomConnection();
    room.AddBroadcastListener(ShuffleTilesBroadCast::GetShuffleTilesBroadCastId(), this, &Self::RecievedShuffleTiles);
    room.AddBroadcastListener(PlaceTileBroadcast::GetPlaceTileBroadCastId(), this, &Self::RecivedPlacedTileBroadCast);
    room.AddBroadcastListener(ReturnToHandBroadcast::GetReturnToHandBroadcastId(), this,
                              &Self::RecivedReturnTileToHand);
    room.AddBroadcastListener(ReturnAllTilesBroadcast::GetReturnAllTilesBroadcastId(), this,
                              &Self::RecivedReturnAllTiles);
    room.AddBroadcastListener(SwapTileInHandBroadcast::GetSwapTileBroadCastId(), this, &Self::RecievedSwapTileInHand);
}

ActiveLetterTile* OpponentGamePlayer::FindOwnTile(const Tile& record) const
{
    // The record in a message only names a tile; the object on this device is found by its id. The
    // result is null if the tile isn't active here or belongs to the other player, so messages
    // move none of that player's tiles.
    ActiveLetterTile* tile = GameFlow::Instance()->GetTileBag().GetActiveTileWithId(record.m_id);
    return tile && &tile->GetOwner() == this ? tile : nullptr;
}

void OpponentGamePlayer::RecivedPlacedTileBroadCast(const PlaceTileBroadcast& broadcast)
{
    // `GameFlow::CloseTurn` sets this before the word is scored. A late message would otherwise
    // change the board during the end of the turn.
    if (IsTurnFinished()) return;
    const GameBoard& board = GameFlow::Instance()->GetGameBoard();
    // Skips an entry that is out of bounds or names no tile of the opponent, but still lays the
    // rest.
    for (const auto& placed : broadcast.m_placedTiles)
        if (board.IsInBounds(placed.m_x, placed.m_y) && FindOwnTile(*placed.m_tile))
            board.GetSquare(placed.m_x, placed.m_y).AddTileToSquareBroadCast(placed.m_tile->m_id);
}

void OpponentGamePlayer::RecivedReturnTileToHand(const ReturnToHandBroadcast& broadcast)
{
    if (ActiveLetterTile* tile = FindOwnTile(*broadcast.m_tile)) tile->ReturnOpponentTileToHand();
}

void OpponentGamePlayer::RecivedReturnAllTiles(const ReturnAllTilesBroadcast&)
{
    // `ReturnTilesToHand` isn't told whose tiles to return. In the other player's turn, a late
    // message could take back the tiles which that player is laying.
    if (!IsTurnFinished()) GameFlow::Instance()->GetGameBoard().ReturnTilesToHand();
}

void OpponentGamePlayer::RecievedShuffleTiles(const ShuffleTilesBroadCast& broadcast)
{
    PlayerHand& hand = GetPlayerHand();
    // Has to be copied before the shuffle, as the dropped tiles can't be found in the hand
    // afterwards.
    const std::vector<Ref<ActiveLetterTile>> tiles = hand.GetAllActiveLetterTiles();
    hand.ShuffleTilesToPlace(broadcast.m_tiles);
    // `ShuffleTilesToPlace` removes the tiles that the message leaves out, such as one that the opponent was dragging.
    // They return to the hand.
    for (const Ref<ActiveLetterTile>& tile : tiles)
        if (!hand.FindTileInHand(*tile)) hand.AddToHand(*tile);
}

void OpponentGamePlayer::RecievedSwapTileInHand(const SwapTileInHandBroadcast& broadcast)
{
    GetPlayerHand().SwapTileInHand(*broadcast.m_tile, broadcast.m_slotToSwapIndex);
}
