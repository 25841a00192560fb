/*
 * Plays with letter tiles in a simulated match and checks where they end up, how they look, what
 * they sound like and what is sent to the other player. Touches go in through `Press`, `MoveTo`
 * and `Release`, and the tests advance time with `match.world`, so an animation is checked by
 * running to just before or after its end. Sounds are read as counts from `Audio`, and messages
 * from `match.room->broadcasts`, which keeps them by name. Tests that need a tile's resting place
 * let the world run after dealing and before they read it.
 */
#include "match/board/ActiveBoardBlocker.h"
#include "match/board/BoardEffectLoader.h"
#include "match/board/GhostTile.h"
#include "match/popups/PopupManager.h"
#include "match/state/MatchBroadcasts.h"
#include "match/tiles/ActiveLetterTileModifier.h"
#include "platform/drawing/Renderer.h"
#include "platform/drawing/Screen.h"
#include "platform/drawing/TextMesh.h"
#include "platform/sound/Audio.h"
#include "tests/support/TilesOfTest.h"

#include <gtest/gtest.h>

namespace {

// GoogleTest creates a new fixture object for each test, so the inherited members start afresh and
// no test relies on tiles laid by another.
class LetterTile : public TilesOfTest, public testing::Test {};

using Mark = ActiveLetterTileModifier::Type;

// With the finger at (100, 100) the dragged tile hangs at (100, 120). To bring the tile's middle
// to a given place, the finger must therefore go to that place minus this offset.
constexpr Vector2 DragOffset(0, 20);                     // from the finger to the dragged tile
constexpr bool OfLocalPlayer = true, OfOpponent = false; // for `Reveal`

} // namespace

// ---- dragging ----

TEST_F(LetterTile, FollowsTheFingerOntoTheBoard)
{
    match.Lay(3, 5, 'R');
    ActiveLetterTile& tile = match.Deal('E');
    match.world.Run(1);
    BoardSquare& square = match.board.GetSquare(4, 5);

    Press(tile);
    EXPECT_TRUE(tile.IsDragged());
    EXPECT_EQ(Audio::CountPosted("TILE_PICK_UP"), 1);
    // The finger goes to the middle of the square, so the tile hangs 20 above it. That must still
    // count as being over this square.
    MoveTo(PositionOf(square));
    EXPECT_TRUE(IsHighlighted(square));
    // The tile glides after the finger and grows on the way, so both need time before place and
    // size are compared.
    match.world.Run(0.5);
    EXPECT_NEAR(glm::distance(PositionOf(tile), finger + DragOffset), 0, 1);
    EXPECT_NEAR(tile.GetTransform().GetScale().x, 1, 0.001) << "a dragged tile must have its full size";
    Release();

    EXPECT_FALSE(IsHighlighted(square));
    EXPECT_EQ(square.GetCurrentTile(), &tile);
    EXPECT_TRUE(tile.IsPlayedForNextMove());
    // Laying one tile sends the whole pending move: the R from the start of the test and the E
    // just dropped. `at` throws if no such message was sent, which also fails the test.
    PlaceTileBroadcast sent;
    sent.FromBytes(match.room->broadcasts.at("PlaceTileBroadcast"));
    EXPECT_EQ(sent.m_placedTiles.size(), 2u) << "the message doesn't list both pending tiles";
    EXPECT_FALSE(match.room->broadcasts.contains("ReturnToHandBroadcast"));
    match.world.Run(0.6);
    EXPECT_EQ(PositionOf(tile), PositionOf(square));
    EXPECT_NEAR(tile.GetTransform().GetScale().x, 0.75, 0.001) << "the tile must have the size of its square";

    // A tile of an earlier move can't be picked up.
    tile.LockToBoard();
    tile.SetTurn(true); // makes only tiles draggable that aren't locked
    Press(tile);
    EXPECT_TRUE(tile.IsLockedOnBoard());
}

// If frames are slow, the finger moves far in the last frame of a drag.
TEST_F(LetterTile, LandsWhereTheFingerIsLifted)
{
    ActiveLetterTile& tile = match.Deal('E');
    match.world.Run(1);
    const Vector2 hand = PositionOf(tile);
    // After the slow move to the square (4, 5), the touch jumps to `place` and is lifted without
    // the test running the world in between. A tile that lands where it was last drawn, and not
    // where the finger is, would end up near (4, 5).
    const auto drop = [&](Vector2 place) {
        Press(tile);
        MoveTo(PositionOf(match.board.GetSquare(4, 5)));
        Touch::Move(place.x, place.y);
        Release();
        match.world.Run(0.5);
    };
    drop(PositionOf(match.board.GetSquare(6, 2)) - DragOffset);
    EXPECT_EQ(match.board.GetSquare(6, 2).GetCurrentTile(), &tile);
    // No offset is subtracted here, so the tile is let go 20 above its place in the hand, which is
    // still close enough to return.
    drop(hand);
    EXPECT_TRUE(tile.IsInHand());
}

// A tap must leave the tile where it is, even if the finger lands well off its middle. Otherwise
// the tile would jump to the finger and, on release, might go to another square.
TEST_F(LetterTile, StaysWhereItIsTapped)
{
    ActiveLetterTile& inHand = match.Deal('E');
    ActiveLetterTile& onBoard = match.Lay(4, 0, 'R');
    match.world.Run(1);
    const BoardSquare* square = &match.board.GetSquare(4, 0);
    for (const bool isOwnTurn : {true, false}) {
        if (!isOwnTurn) match.player.FinishTurn();
        for (ActiveLetterTile* tile : {&inHand, &onBoard})
            for (const Vector2 offset : {Vector2(0, 33), Vector2(33, 0), Vector2(-33, -33)}) { // from the tile's middle
                if (!isOwnTurn && tile == &onBoard) continue; // it would return to the hand
                const Vector2 place = PositionOf(*tile);
                // The touch is sent directly because it has to start at a chosen distance from the
                // tile's middle.
                finger = place + offset;
                Touch::Press(finger.x, finger.y);
                match.world.Step();
                EXPECT_TRUE(tile->IsDragged());
                // This is a movement of nearly 12 units (the root of 36 + 100), which must not yet
                // start a drag. The tile may shift by 1 at most, so it must not take on the drag
                // offset either.
                MoveTo(finger + Vector2(6, 10)); // the finger moves a little, as in every tap
                EXPECT_NEAR(glm::distance(PositionOf(*tile), place), 0, 1);
                Release();
                EXPECT_FALSE(match.table.Find("popups/feedback/error")->IsActive()) << "a tap was taken for a drag";
                match.world.Run(0.5);
                EXPECT_EQ(PositionOf(*tile), place);
            }
    }
    EXPECT_EQ(onBoard.GetBoardSquare(), square);
}

// A tile dropped on a taken square goes to a free neighbour, chosen by the side to which it was
// off the middle. If there is none, it goes back to the hand.
TEST_F(LetterTile, LandsBesideATakenSquare)
{
    ActiveLetterTile& tile = match.Deal('E');
    match.world.Run(1);
    const auto drop = [&](int x, int y, Vector2 aside) {
        Press(tile);
        // Subtracting the drag offset makes `aside` the distance of the tile itself, not of the
        // finger, from the middle of the square.
        MoveTo(PositionOf(match.board.GetSquare(x, y)) + aside - DragOffset);
        Release();
        match.world.Run(0.5);
        return tile.IsOnBoard() ? std::pair(tile.GetBoardSquare()->GetX(), tile.GetBoardSquare()->GetY())
                                : std::pair(-1, -1);
    };
    match.LayLocked(1, 1, 'A');
    EXPECT_EQ(drop(1, 1, {-20, 5}), std::pair(0, 1)) << "the free square on the left is the nearest";
    // The tile is 20 too high and only 5 too far right, so the square above wins. Rows are counted
    // from the top, which makes that (1, 0) and not (1, 2).
    EXPECT_EQ(drop(1, 1, {5, 20}), std::pair(1, 0));
    EXPECT_EQ(drop(4, 4, {0, 0}), std::pair(4, 4));
    match.LayLocked(0, 1, 'A');
    match.LayLocked(1, 0, 'A');
    // In the corner, (1, 0), (0, 1) and the diagonal (1, 1) are taken by now, so the stone on (0,
    // 0) closes the last way out.
    BoardEffectLoader::Instance()->InstantiateStone(match.board.GetSquare(0, 0));
    EXPECT_EQ(drop(0, 0, {0, 0}), std::pair(-1, -1)) << "there is no free square beside the stone";
    EXPECT_TRUE(tile.IsInHand());
}

TEST_F(LetterTile, CannotBeLaidWhenLockedOrInTheOpponentsTurn)
{
    ActiveLetterTile& tile = match.Deal('E');
    match.world.Run(1);
    BoardSquare& square = match.board.GetSquare(4, 5);
    const auto expectReturn = [&](const char* why) {
        SCOPED_TRACE(why);
        // Messages stay in the room until they are cleared. Without this, the return sent in the
        // first case would satisfy the second one too.
        match.room->broadcasts.clear();
        Press(tile);
        MoveTo(PositionOf(square));
        EXPECT_FALSE(IsHighlighted(square));
        Release();
        EXPECT_TRUE(tile.IsInHand());
        EXPECT_TRUE(match.room->broadcasts.contains("ReturnToHandBroadcast"));
        EXPECT_FALSE(match.room->broadcasts.contains("PlaceTileBroadcast"));
        match.world.Run(0.5);
    };
    tile.GetTileModifier()->AddBlocker();
    expectReturn("the tile is locked");
    // The blocker has to go before the turn ends, or the second case would pass because of the
    // lock and prove nothing about the turn.
    tile.GetTileModifier()->RemoveBlocker();
    match.player.StartSequence(match.player.LockInSubmission());
    expectReturn("the player's turn is over");
}

TEST_F(LetterTile, MovesToTheSlotOnWhichItIsDropped)
{
    for (const char letter : std::string("ABCDEFG"))
        match.Deal(letter);
    match.world.Run(1);
    ActiveLetterTile& tile = *match.hand.GetAtIndex(1);
    // The place is read before the drag starts, because the tile at index 4 moves away as soon as
    // the dragged one comes near.
    const Vector2 slot = PositionOf(*match.hand.GetAtIndex(4));
    Press(tile);
    MoveTo(slot);
    // B is lifted from index 1 and held over index 4. C, D and E each move down by one, which puts
    // E at index 3 and leaves slot 4 open for B.
    EXPECT_EQ(match.hand.GetAtIndex(3)->GetTile()->m_letter, 'E') << "the other tiles haven't moved aside";
    EXPECT_TRUE(match.hand.IsSlotFree(4));
    SwapTileInHandBroadcast sent;
    sent.FromBytes(match.room->broadcasts.at("SwapTileInHandBroadcast"));
    EXPECT_EQ(sent.m_tile->m_id, tile.GetTile()->m_id);
    Release();
    EXPECT_EQ(match.hand.GetAtIndex(4), &tile);
    EXPECT_EQ(Audio::CountPosted("TILE_RETURN_TO_HAND"), 1);

    // The tile is dragged to and fro between two slots for a second. Its slot is sent at most every 0.1 seconds, and in
    // the opponent's turn at most once a second.
    for (const auto& [isOwnTurn, maxSent] : {std::pair(true, 11), {false, 2}}) {
        if (!isOwnTurn) match.BeginTurn(1);
        match.world.Run(1.1); // the next slot may be sent
        Press(tile);
        // The limits follow from the intervals: a second has room for ten pauses of 0.1 seconds
        // and so for eleven messages, counting the one at the start. With a pause of one second
        // there are two at most. The lower limit of one makes sure that the slot is sent at all.
        int sentCount = 0;
        for (int i = 0; i < 60; ++i) {
            // The room keeps messages by name, so a second one of this kind wouldn't raise the
            // count. Clearing before each step makes every step count as 0 or 1.
            match.room->broadcasts.clear();
            const Vector2 place = slot - DragOffset - Vector2(i % 2 * 102, 0); // slots are 102 apart
            Touch::Move(place.x, place.y);
            match.world.Step();
            sentCount += static_cast<int>(match.room->broadcasts.count("SwapTileInHandBroadcast"));
        }
        EXPECT_GE(sentCount, 1);
        EXPECT_LE(sentCount, maxSent);
        Release();
    }
}

TEST_F(LetterTile, CanBeDiscardedWhileItIsDragged)
{
    for (const auto how : {ActiveLetterTile::AnimationOptions::None, ActiveLetterTile::AnimationOptions::Destroy}) {
        ActiveLetterTile& tile = match.Deal('E');
        // The id is read now because the tile may no longer exist after `DiscardTile`, while the
        // bag is still asked for it at the end.
        const int32_t id = tile.GetTile()->m_id;
        match.world.Run(1);
        Press(tile);
        MoveTo(PositionOf(match.board.GetSquare(4, 5)));
        // This reference turns false when the tile is destroyed, so it can be tested after that,
        // unlike `tile`.
        const Ref<ActiveLetterTile> kept = tile;
        tile.DiscardTile(how);
        // The finger is lifted over a free square after the tile has been discarded. The drag must
        // have ended with the discard, or the release would lay the tile there.
        Release();
        match.world.Run(1);
        // `None` leaves the tile to the caller, who may animate it.
        EXPECT_EQ(static_cast<bool>(kept), how == ActiveLetterTile::AnimationOptions::None);
        EXPECT_FALSE(match.board.GetSquare(4, 5).IsFilled());
        EXPECT_EQ(match.hand.GetNumberOfTilesInHand(), 0);
        EXPECT_EQ(match.bag.GetActiveTileWithId(id), nullptr);
    }
}

// ---- tiles of the other player ----

TEST_F(LetterTile, ShowsWhatTheOtherPlayerDoesWithIt)
{
    ActiveLetterTile& tile = DealToOpponent('E');
    match.world.Run(1);
    Press(tile); // does nothing: the tile isn't the local player's
    EXPECT_TRUE(tile.IsInHand() && tile.IsFaceDown());

    const Vector2 inHand = PositionOf(tile);
    BoardSquare& square = match.board.GetSquare(4, 5);
    // The tile turns by rotating this parent of its rear mesh, not the tile's own transform, so
    // the facing has to be read here.
    const Transform& flipped = tile.GetTilebackMesh().GetObject().GetParent()->GetTransform();
    // Whether the tile's rear is nearer to the viewer than its middle.
    const auto showsBack = [&] { return flipped.TransformPoint({0, 0, 1}).z < flipped.GetPosition().z; };
    EXPECT_TRUE(showsBack());
    // The peek leaves the tile face up in the opponent's hand. The move that follows has to turn
    // it back, or its letter would be seen on the board.
    tile.Peek(/*show=*/true);
    match.world.Run(0.5);
    EXPECT_FALSE(showsBack());
    // The square holds the tile at once, while the picture lags behind: 0.35 seconds later the
    // tile is still over the hand, and after 0.75 it has arrived.
    tile.MoveOpponentTileToSquare(&square);
    EXPECT_EQ(square.GetCurrentTile(), &tile);
    match.world.Run(0.35);
    EXPECT_EQ(PositionOf(tile), inHand) << "the tile must hang over the hand at first";
    match.world.Run(0.4);
    EXPECT_EQ(PositionOf(tile), PositionOf(square));
    EXPECT_TRUE(showsBack()) << "the tile still shows its face after a peek";

    BoardSquare& next = match.board.GetSquare(5, 5);
    tile.MoveOpponentTileToSquare(&next);
    match.world.Run(0.25);
    EXPECT_EQ(PositionOf(tile), PositionOf(next)) << "a tile from the board must move to the next square at once";
    tile.ReturnOpponentTileToHand();
    match.world.Run(0.5);
    EXPECT_EQ(PositionOf(tile), inHand);
    EXPECT_NEAR(tile.GetTransform().GetScale().x, 0.44, 0.001) << "the tile must have the size of the opponent's hand";
    EXPECT_TRUE(tile.IsFaceDown());
}

// ---- appearance ----

TEST_F(LetterTile, HasOtherAnimationsForWordsWithHigherScores)
{
    // The scores lie on both sides of each limit: 10 is the last basic one, 11 the first rare, 30
    // the last rare and 31 the first epic.
    const std::tuple<int, const char*, const char*> cases[] = {
        {10, "TILE_BUMP_BASIC", "TILE_FLIP_BASIC"}, {11, "TILE_BUMP_RARE", "TILE_FLIP_RARE"},
        {30, "TILE_BUMP_RARE", "TILE_FLIP_RARE"},   {31, "TILE_BUMP_EPIC", "TILE_FLIP_EPIC"},
        {-1, "TILE_BUMP_BASIC", nullptr}, // no word: the tile turns like a drawn one, without a sound
    };
    for (const auto& [score, bump, flip] : cases) {
        SCOPED_TRACE(score);
        // Sounds add up over the cases, and two cases share the same names, so only the difference
        // from the count before is compared.
        const int bumps = Audio::CountPosted(bump);
        EXPECT_GT(match.Deal('A').Reveal(score, OfLocalPlayer), 0);
        EXPECT_EQ(Audio::CountPosted(bump), bumps + 1);
        ActiveLetterTile& tile = DealToOpponent('A');
        const int flips = flip ? Audio::CountPosted(flip) : 0;
        // The result is above 0 when the call turns the tile, and 0 when it is face up already and
        // nothing is left to do.
        EXPECT_GT(tile.Reveal(score, OfOpponent), 0);
        if (flip) EXPECT_EQ(Audio::CountPosted(flip), flips + 1);
        EXPECT_EQ(tile.Reveal(score, OfOpponent), 0) << "a tile that is face up was revealed again";
    }
}

TEST_F(LetterTile, GlowsWhenItsScoreHasRisen)
{
    // The 2 given here is the score of the letter, against which later scores are compared. The
    // glow stands for a score above it, not for the latest change.
    ActiveLetterTile& tile = match.Deal('A', 2);
    const SceneObject& glow = *tile.GetObject().Find("node/raised_glow");
    const auto setScore = [&](int score) {
        // Writing the score alone changes nothing on screen; the text and the glow follow in
        // `Refresh`.
        tile.GetTile()->m_score = score;
        tile.Refresh();
    };
    EXPECT_FALSE(glow.IsActive());
    setScore(5);
    EXPECT_TRUE(glow.IsActive());
    setScore(-1); // not shown
    EXPECT_TRUE(glow.IsActive());
    EXPECT_EQ(tile.GetScoreTextMesh().GetText(), "");
    tile.SetTileHighlight(true); // the highlight is a glow of its own
    EXPECT_FALSE(glow.IsActive()) << "both glows are shown at once";
    tile.SetTileHighlight(false);
    EXPECT_TRUE(glow.IsActive());
    // Ending the highlight brings the other glow back only if the score is still raised. Here it
    // has dropped to 2 again, so switching the highlight on and off must leave the tile dark.
    setScore(2);
    tile.SetTileHighlight(true);
    tile.SetTileHighlight(false);
    EXPECT_FALSE(glow.IsActive());
    // From 1 to 2 is a rise, but 2 is no more than the letter's own score, so no glow may appear.
    setScore(1);
    setScore(2);
    EXPECT_FALSE(glow.IsActive()) << "the score is only back at that of the letter";
    tile.ObfuscateLetterAndScore();
    EXPECT_EQ(tile.GetScoreTextMesh().GetText(), "?");
    tile.UnobfuscateLetterAndScore();
    EXPECT_EQ(tile.GetScoreTextMesh().GetText(), "2");

    setScore(5);
    tile.PlayFlipAnimation();
    match.world.Run(0.175); // until the tile is seen from its edge
    // Seen from its edge, a glow that turns with the tile is almost flat, so the height of its
    // bounds tells whether it took part in the flip.
    const Bounds edgeOn = glow.GetComponent<Renderer>()->GetBounds();
    EXPECT_LT(edgeOn.max.y - edgeOn.min.y, 40) << "the glow doesn't rotate with the tile";
    tile.HideLetter();
    EXPECT_FALSE(glow.IsActive()) << "the glow must vanish with the letter";
}

TEST_F(LetterTile, LetsItsGlowGrowOnlyWhenTheGlowAppears)
{
    ActiveLetterTile& tile = match.Deal('A');
    const Transform& glow = tile.GetObject().Find("node/glow")->GetTransform();
    constexpr bool InCorrectWord = true, InNoWord = false;
    tile.SetTileHighlight(true, InCorrectWord);
    // No time has passed since the glow was switched on, so a scale below 1 shows that it starts
    // small and has yet to grow.
    EXPECT_LT(glow.GetLocalScale().x, 1);
    match.world.Run(1);
    // The highlight changes its kind twice without being switched off and without time passing. If
    // either call started the growth anew, the scale would be below 1 here.
    tile.SetTileHighlight(true, InNoWord);
    tile.SetTileHighlight(true, InCorrectWord);
    EXPECT_EQ(glow.GetLocalScale().x, 1) << "a glow that is shown already grows again";
    tile.SetTileHighlight(false);
    // The glow needs some time to go out, so it is tested only after half a second.
    match.world.Run(0.5);
    EXPECT_FALSE(glow.GetObject().IsActive());
}

// ---- what boosters lay over tiles and squares ----

TEST_F(LetterTile, IsLockedUntilTheLastLockOpens)
{
    match.BeginTurn(3);
    ActiveLetterTile& tile = match.Deal('A');
    ActiveLetterTileModifier& marks = *tile.GetTileModifier();
    marks.ActivateLock(/*removeOnTurn=*/5);
    marks.ActivateLastModifierAnimation(); // shows the lock
    // The cross and the check mark are put between two locks, so that removing them shows that the
    // marks go and both locks stay.
    marks.ActivateSpriteModifier(Mark::Cross);
    marks.ActivateSpriteModifier(Mark::CheckMark);
    marks.ActivateLock(/*removeOnTurn=*/6);
    marks.RemoveCrossCheckMarkModifiers();
    match.world.Run(0.5);
    EXPECT_EQ(marks.GetObject().GetChildCount(), 0u);
    const SceneObject& locks = *marks.GetObject().GetParent(); // locks aren't children of `marks`, but lie beside it
    const size_t withLocks = locks.GetChildCount();

    match.BeginTurn(4);
    EXPECT_EQ(Audio::CountPosted("UNLOCK_TILE"), 0);
    match.BeginTurn(5);
    EXPECT_EQ(Audio::CountPosted("UNLOCK_TILE"), 1);
    // The first lock is open, but the second one holds until turn 6. The tile counts its locks and
    // is free only when none is left.
    EXPECT_TRUE(tile.IsBlocked());
    // Opening and dissolving take 1 + 3 = 4 seconds. The lock must still be there after 3.9 and be
    // gone after 4.1.
    match.world.Run(3.9); // a lock opens after a second, and then dissolves for three
    EXPECT_EQ(locks.GetChildCount(), withLocks);
    match.world.Run(0.2);
    EXPECT_EQ(locks.GetChildCount(), withLocks - 1);
    match.BeginTurn(6);
    EXPECT_FALSE(tile.IsBlocked());
}

// Ice breaks a second after its square is free, a stone at once. Each then takes two seconds to vanish.
TEST_F(LetterTile, BlockersBreakAndVanish)
{
    match.BeginTurn(6);
    // Takes the function that makes the blocker as a parameter, so that ice and stone are set up
    // in the same way on row 1.
    const auto place = [&](int x, void (BoardEffectLoader::*make)(BoardSquare&)) -> ActiveBoardBlocker& {
        BoardSquare& square = match.board.GetSquare(x, 1);
        (BoardEffectLoader::Instance()->*make)(square);
        square.GetCurrentBlocker()->GetObject().SetActive(true); // it is hidden until an effect shows it
        return *square.GetCurrentBlocker();
    };
    const Ref<ActiveBoardBlocker> ice = place(2, &BoardEffectLoader::InstantiateIceBlock);
    const Ref<ActiveBoardBlocker> stone = place(3, &BoardEffectLoader::InstantiateStone);
    match.BeginTurn(7);
    match.BeginTurn(8);
    // The square can be used as soon as the turn begins, although the ice is still seen on it for
    // about three seconds.
    EXPECT_FALSE(match.board.GetSquare(2, 1).IsBlocked());
    // The sound is due at 1 second and the end at 3. The checks come at 0.9, 2.9 and 3.1 seconds,
    // close to either side of the end.
    match.world.Run(0.9);
    EXPECT_EQ(Audio::CountPosted("ICE_BREAK"), 0);
    match.world.Run(2);
    EXPECT_EQ(Audio::CountPosted("ICE_BREAK"), 1);
    EXPECT_TRUE(ice);
    match.world.Run(0.2);
    EXPECT_FALSE(ice);

    // The same turns that melted the ice leave the stone in place; it goes only when it is told
    // to.
    EXPECT_TRUE(match.board.GetSquare(3, 1).IsBlocked());
    stone->AnimateDestroy();
    EXPECT_EQ(Audio::CountPosted("STONE_BREAK"), 1);
    match.world.Run(2.1);
    EXPECT_FALSE(stone);
}

// ---- hints, scores and choices ----

TEST_F(LetterTile, IsPointedOutByTheGhostTileThatNeedsIt)
{
    ActiveLetterTile& tile = match.Deal('E');
    match.world.Run(1);
    const Vector2 inHand = PositionOf(tile);
    // Two ghost tiles ask for the same letter while the hand has a single E, so only one of them
    // can be served at a time.
    match.board.PlaceGhostTiles({{"E", 4, 4}, {"E", 5, 4}});
    const auto& ghosts = match.board.GetGhostTiles();
    match.world.Run(2.4); // a hint flies every two seconds
    // The lift is applied to a node inside the tile, 30 up and 10 nearer to the viewer. The tile's
    // own position, and thus its place in the hand, isn't touched.
    constexpr Vector3 Lifted(0, 30, -10);
    EXPECT_EQ(tile.GetAnimationNode().GetLocalPosition(), Lifted);
    const TextMesh& hint = *ghosts[0]->GetObject().Find("light")->GetComponent<TextMesh>();
    EXPECT_GT(hint.GetAlpha(), 0.5f);

    Press(tile);
    match.world.Run(0.15);
    EXPECT_EQ(hint.GetAlpha(), 0);
    MoveTo(PositionOf(match.board.GetSquare(4, 4)));
    // This is longer than the two seconds between hints, so one would have flown by now if the
    // drag didn't hold them back.
    match.world.Run(2.5);
    EXPECT_EQ(hint.GetAlpha(), 0);
    Release();
    match.world.Run(0.5);
    EXPECT_EQ(tile.GetAnimationNode().GetLocalPosition(), Vector3(0, 0, 0));
    EXPECT_TRUE(ghosts[1]->IsHighlightEnabled());
    EXPECT_EQ(ghosts[1]->GetMatchingTileInHand(), nullptr) << "a tile that covers a ghost tile is needed there";

    // When the tile is taken back, the hint shows the way again.
    Press(tile);
    MoveTo(inHand);
    Release();
    ASSERT_TRUE(tile.IsInHand());
    // When the next hint flies depends on how much of the interval has passed, so the test waits
    // for it for up to three seconds instead of a fixed time.
    EXPECT_TRUE(match.world.RunUntil([&] { return hint.GetAlpha() > 0.5f; }, 3));

    // When the tile is laid on the second ghost, another one with the same letter is lifted for the first.
    const ActiveLetterTile& sameLetter = match.Deal('E');
    Press(tile);
    MoveTo(PositionOf(match.board.GetSquare(5, 4)));
    Release();
    match.world.Run(2.5);
    EXPECT_EQ(sameLetter.GetAnimationNode().GetLocalPosition(), Lifted);
}

TEST_F(LetterTile, SendsATrailWithItsScoreToThePanel)
{
    match.LayLocked(4, 4, 'R');
    // The string is indexed from 0, so E, E and D go to rows 5, 6 and 7 below the locked R and
    // make REED.
    for (int y = 5; y < 8; ++y)
        match.Lay(4, y, "EED"[y - 5]);
    match.player.StartSequence(match.player.LockInSubmission());
    EXPECT_TRUE(match.board.GetSquare(4, 5).GetCurrentTile()->IsLockedOnBoard());
    // Only the three tiles laid in this move bump, while the trails counted below also include the
    // locked R.
    EXPECT_EQ(Audio::CountPosted("TILE_BUMP_BASIC"), 3);
    match.world.Run(0.4);
    EXPECT_EQ(Audio::CountPosted("TILE_TRAIL_START"), 4) << "the R of an earlier move needs a trail, too";
    EXPECT_EQ(Audio::CountPosted("TILE_TRAIL_HIT_TARGET"), 0);
    // The trails have all started by 0.4 seconds and none has arrived; the turn counts as finished
    // only after they have hit the panel.
    match.world.Run(1.5);
    EXPECT_EQ(Audio::CountPosted("TILE_TRAIL_HIT_TARGET"), 4);
    EXPECT_TRUE(match.player.IsTurnFinished());
}

TEST_F(LetterTile, IsPickedFromAGrid)
{
    SceneObject::Instantiate("match_popups");
    PopupManager& popups = *PopupManager::Instance();
    std::vector<std::shared_ptr<Tile>> letters;
    for (const char letter : std::string("AEIOUYE"))
        letters.push_back(std::make_shared<Tile>(letter, 1, -1, 0)); // without an id or an owner
    const ActiveLetterTile* picked = nullptr;
    const auto pick = [&](ActiveLetterTile& tile) { picked = &tile; };

    const auto offered = popups.ShowTilePicker(letters, /*maxTiles=*/7, pick);
    match.world.Run(0.5);
    // Six columns from -300 to 300 are 120 apart. The seventh tile starts a second row, at the
    // left again and 120 lower.
    EXPECT_EQ(PositionOf(*offered[0]), Vector2(-300, 0)) << "the grid must fit the screen";
    EXPECT_FALSE(offered[0]->IsFaceDown());
    EXPECT_NE(PositionOf(*offered[5]), Vector2(300, 0)) << "the last column must arrive half a second after the first";
    match.world.Run(0.5);
    EXPECT_EQ(PositionOf(*offered[5]), Vector2(300, 0));
    EXPECT_EQ(PositionOf(*offered[6]), Vector2(-300, -120));

    Press(*offered[2]);
    EXPECT_EQ(picked, offered[2].Get());
    // The offered tiles were made without an id. Once picked, the tile can be found in the bag
    // under its id, like any tile that was drawn.
    EXPECT_EQ(match.bag.GetActiveTileWithId(picked->GetTile()->m_id), picked);
    Release();
    match.world.Step();
    // The count is taken after the first pick, so that it includes that tile and would change if
    // the second press added another.
    const int inPlay = match.bag.GetPlayableTilesForPlayer(/*isLocalPlayer=*/true);
    Press(*offered[3]);
    Release();
    EXPECT_EQ(match.bag.GetPlayableTilesForPlayer(/*isLocalPlayer=*/true), inPlay)
        << "a second tile was picked while it vanished";
    // Cancelling after a pick clears away what is left of the grid, but must not take the picked
    // tile with it.
    popups.CancelTilePicker();
    match.world.Run(0.2);
    for (size_t i = 0; i < offered.size(); ++i)
        EXPECT_EQ(static_cast<bool>(offered[i]), i == 2) << "not only the picked tile is left";

    const auto cancelled = popups.ShowTilePicker(letters, /*maxTiles=*/2, pick);
    EXPECT_EQ(cancelled.size(), 2u);
    popups.CancelTilePicker();
    match.world.Run(0.2);
    EXPECT_FALSE(cancelled[0] || cancelled[1]);
}

// Compares nothing itself, but builds a scene with as many states as possible and saves three
// pictures of it: at rest, during a drag and during a landing.
TEST_F(LetterTile, IsDrawnInAllItsStates)
{
    for (int x = 1; x < 8; ++x)
        match.LayLocked(x, 4, "LANTERN"[x - 1], 1);
    match.board.ClearHighlights();
    for (const char letter : std::string("OPPONE"))
        DealToOpponent(letter);
    // Column 2 gets the opponent's R, S and E in rows 6 to 8. Each is moved to its square, then
    // revealed and then locked, as in a real move.
    for (int y = 6; y < 9; ++y) {
        ActiveLetterTile& tile = DealToOpponent("RSE"[y - 6]);
        tile.MoveOpponentTileToSquare(&match.board.GetSquare(2, y));
        tile.Reveal(/*wordScore=*/5, OfOpponent);
        tile.LockToBoard();
    }
    for (int y = 5; y < 8; ++y)
        match.Lay(6, y, "EED"[y - 5], 1);
    for (const char letter : std::string("BOATS"))
        match.Deal(letter, 1);
    // The hand is B, O, A, T, S. B and O get the raised scores, O also a check mark, A the lock
    // and T the cross, which leaves S unmarked for the drag.
    for (const int i : {0, 1}) { // these two have a raised score, of one and of two digits
        match.hand.GetAtIndex(i)->GetTile()->m_score = i == 0 ? 5 : 12;
        match.hand.GetAtIndex(i)->Refresh();
    }
    match.hand.GetAtIndex(2)->GetTileModifier()->ActivateLock(/*removeOnTurn=*/2);
    match.hand.GetAtIndex(2)->GetTileModifier()->ActivateLastModifierAnimation(); // shows the lock
    match.hand.GetAtIndex(1)->GetTileModifier()->ActivateSpriteModifier(Mark::CheckMark);
    match.hand.GetAtIndex(3)->GetTileModifier()->ActivateSpriteModifier(Mark::Cross);
    BoardEffectLoader& blockers = *BoardEffectLoader::Instance();
    for (const int x : {1, 3})
        blockers.InstantiateStone(match.board.GetSquare(x, 1));
    for (const int x : {2, 6})
        blockers.InstantiateIceBlock(match.board.GetSquare(x, 1));
    for (const auto& blocker : match.board.FindAllBoardBlockers())
        blocker->GetObject().SetActive(true);
    match.world.Run(1.5);
    Screen::Save("tiles_states");

    // One stone and one ice block start to break, while the other two stay whole, so the next
    // picture shows both conditions of each kind.
    for (const int x : {3, 6})
        match.board.GetSquare(x, 1).GetCurrentBlocker()->AnimateDestroy();
    Press(*match.hand.GetAtIndex(4));
    MoveTo(PositionOf(match.board.GetSquare(4, 6)), 0.4f);
    Screen::Save("tiles_dragged");
    match.world.Run(0.3);
    Release();
    // Other tests give a dropped tile about half a second to settle. Half of that catches it on
    // its way down to the square.
    match.world.Run(0.25);
    Screen::Save("tiles_landing");
}
