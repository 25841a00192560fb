/*
 * Checks what each side may do with tiles during a turn. The local player lays tiles and submits
 * them, and a move that breaks the rules must leave the turn open and send nothing to the room.
 * The opponent's moves arrive as broadcasts, which the tests send through the room to this device
 * as well. Whether they are carried out depends on the turn, the tile's owner and the target
 * square.
 */
#include "match/players/SubmitButton.h"
#include "match/popups/FeedbackMessage.h"
#include "match/state/MatchBroadcasts.h"
#include "tests/support/HudOfTest.h"

namespace {

// Puts a new tile into the opponent's hand.
ActiveLetterTile& DealToOpponent(MatchOfTest& match, char letter)
{
    constexpr int NoId = -1, NoOwner = 0; // the bag sets id and owner
    ActiveLetterTile& tile =
        match.bag.InstantiateNewTile(match.opponent, std::make_shared<Tile>(letter, /*score=*/1, NoId, NoOwner));
    match.opponent.GetPlayerHand().AddToHand(tile);
    return tile;
}

} // namespace

TEST(LocalGamePlayer, IsToldToCoverTheStartSquareWithTheFirstWord)
{
    struct Case {
        const char* name;
        std::vector<std::pair<int, int>> squares;
        std::string letters;
        bool isToldOfStart;
    };
    // The dictionary has just DE. The last two moves cover the start square at (4, 4) and fail for
    // other reasons: ED is no word, and DEE doesn't lie in one line although its first two tiles
    // form DE.
    for (const Case& c : std::initializer_list<Case>{
             {"nothing", {}, "", true},
             {"a word elsewhere", {{0, 0}, {1, 0}}, "DE", true},
             {"no word", {{4, 4}, {5, 4}}, "ED", false},
             {"around a corner", {{4, 4}, {5, 4}, {5, 5}}, "DEE", false},
         }) {
        SCOPED_TRACE(c.name);
        HudOfTest match({"DE"});
        SceneObject::Instantiate("match_popups");
        match.BeginTurn(0);
        for (size_t i = 0; i < c.squares.size(); ++i)
            match.Lay(c.squares[i].first, c.squares[i].second, c.letters[i]);
        match.player.SubmitWord();
        EXPECT_TRUE(match.flow.GetSubmitButton()->IsInteractable());
        EXPECT_FALSE(match.player.IsTurnFinished());
        EXPECT_EQ(Audio::CountPosted("WORD_SUBMIT_INVALID"), 1);
        // While no message is shown there may be no text to find, so null counts as not told.
        const TextMesh* message = FeedbackMessage::Instance()->GetComponentInChildren<TextMesh>();
        EXPECT_EQ(message && message->GetObject().IsActive(), c.isToldOfStart);
        // The room has no game state until one is sent, so an empty result means that the
        // submission stopped on this device.
        EXPECT_FALSE(match.room->GetCurrentState<GameState>(GameState::GetGameStateId())) << "the move was sent";
    }
}

TEST(OpponentGamePlayer, MovesOnlyTheOpponentsTilesInTheOpponentsTurn)
{
    MatchOfTest match;
    match.world.Step();
    ActiveLetterTile& own = match.Lay(4, 4, 'A');
    ActiveLetterTile& theirs = DealToOpponent(match, 'B');

    // Both send what the opponent's device would send, also to this device, and return whether the tile was moved.
    const auto place = [&](const ActiveLetterTile& tile, int x, int y) {
        PlaceTileBroadcast broadcast;
        broadcast.m_placedTiles = {{x, y, tile.GetTile()}};
        // The broadcast takes effect during this call, so the result is read without a step of the
        // world.
        match.room->Broadcast(PlaceTileBroadcast::GetPlaceTileBroadCastId(), broadcast, /*excludeMyself=*/false);
        return tile.IsPlayedForNextMove() && tile.GetBoardSquare() == &match.board.GetSquare(x, y);
    };
    const auto returnToHand = [&](const ActiveLetterTile& tile) {
        ReturnToHandBroadcast broadcast;
        broadcast.m_tile = tile.GetTile();
        match.room->Broadcast(ReturnToHandBroadcast::GetReturnToHandBroadcastId(), broadcast, /*excludeMyself=*/false);
        return tile.IsInHand();
    };
    EXPECT_FALSE(place(theirs, 1, 1)) << "a tile was laid before the opponent's turn had begun";
    match.opponent.SetTurnStart(1);
    EXPECT_TRUE(place(theirs, 1, 1));
    EXPECT_FALSE(place(theirs, 4, 4)) << "a tile was laid on another one";
    EXPECT_TRUE(place(theirs, 2, 1));
    // The refused move to (4, 4) left the tile on (1, 1). The accepted one must clear that square.
    EXPECT_FALSE(match.board.GetSquare(1, 1).IsFilled());
    EXPECT_FALSE(place(own, 5, 5)) << "the opponent has moved the local player's tile";
    EXPECT_FALSE(returnToHand(own)) << "the opponent has moved the local player's tile";
    EXPECT_TRUE(returnToHand(theirs));
    EXPECT_EQ(match.opponent.GetPlayerHand().GetAtIndex(0), &theirs);
}

// The opponent has shuffled the hand while dragging the tile B, which is therefore missing in the new order.
TEST(OpponentGamePlayer, KeepsATileThatIsMissingInANewOrder)
{
    MatchOfTest match;
    match.world.Step();
    for (const char letter : {'A', 'B', 'C'})
        DealToOpponent(match, letter);
    const PlayerHand& hand = match.opponent.GetPlayerHand();
    // A copy, which keeps the old order A, B, C for the comparison after the shuffle.
    const auto tiles = hand.GetAllTiles();
    ShuffleTilesBroadCast broadcast;
    // C and A. The hand must take over this order and append the B instead of dropping it.
    broadcast.m_tiles = {tiles[2], tiles[0]};
    match.room->Broadcast(ShuffleTilesBroadCast::GetShuffleTilesBroadCastId(), broadcast, /*excludeMyself=*/false);
    EXPECT_EQ(hand.GetAllTiles(), (std::vector{tiles[2], tiles[0], tiles[1]})) << "the B isn't at the end of the hand";
}
