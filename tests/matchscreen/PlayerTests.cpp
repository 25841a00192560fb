/*
 * Sends placement and take-back broadcasts through a match room and checks which of them move the
 * opponent's tiles. The steps form one sequence, so each starts from the board, hand and turn that
 * the step before has left.
 */
#include "realtime/MatchBroadcasts.h"
#include "tests/support/MatchOfTest.h"

#include <gtest/gtest.h>

TEST(OpponentGamePlayer, MovesNothingButItsOwnTilesInItsOwnTurn)
{
    MatchOfTest match;
    match.world.Step();
    ActiveLetterTile& own = match.Lay(4, 4, 'A');
    ActiveLetterTile& theirs = match.bag.InstantiateNewTile(match.opponent, std::make_shared<Tile>('B', 1, -1, 0));
    PlayerHand& hand = match.opponent.GetPlayerHand();
    hand.AddToHand(theirs, true, true);

    // The result is true only if the tile counts as played for the next move and lies on exactly
    // this square, so a broadcast that was ignored yields false.
    const auto place = [&](const ActiveLetterTile& tile, int x, int y) {
        PlaceTileBroadcast broadcast;
        broadcast.m_placedTiles = {{x, y, tile.GetTile()}};
        match.room->Broadcast(PlaceTileBroadcast::GetPlaceTileBroadCastId(), broadcast, false);
        return tile.IsPlayedForNextMove() && tile.GetBoardSquare() == &match.board.GetSquare(x, y);
    };
    const auto takeBack = [&](const ActiveLetterTile& tile) {
        ReturnToHandBroadcast broadcast;
        broadcast.m_tile = tile.GetTile();
        match.room->Broadcast(ReturnToHandBroadcast::GetReturnToHandBroadcastId(), broadcast, false);
        return tile.IsInHand();
    };
    EXPECT_FALSE(place(theirs, 1, 1)) << "before its turn";
    match.opponent.SetTurnStart(1);
    EXPECT_TRUE(place(theirs, 1, 1));
    // Square (4, 4) holds the player's own tile since the start.
    EXPECT_FALSE(place(theirs, 4, 4)) << "there is another";
    EXPECT_TRUE(place(theirs, 2, 1));
    EXPECT_FALSE(match.board.GetSquare(1, 1).IsFilled());
    EXPECT_FALSE(place(own, 5, 5));
    EXPECT_FALSE(takeBack(own));
    EXPECT_TRUE(takeBack(theirs));
    EXPECT_EQ(hand.GetAtIndex(0), &theirs);
}
