/*
 * Plays booster effects on the tiles of a test match and checks, at chosen moments of simulated
 * time, where the tiles are and what their score labels show. A test deals or lays tiles, lets
 * them settle, starts effects through `Play`, and then advances `match.world` by hand, so the
 * expected values depend on the sum of the waits before them. A `Ref` tests false once its object
 * is destroyed, and this is how the tests see that an effect has cleaned up after itself. The
 * later tests disturb running effects by moves, other effects and long frames, and
 * `RestingState::FindFaults` then tells whether a tile has come to rest.
 */
#include "boosters/BoosterExecutionState.h"
#include "boosters/effects/BaseEffect.h"
#include "boosters/effects/EffectFactory.h"
#include "platform/drawing/ParticleSystem.h"
#include "platform/drawing/Screen.h"
#include "platform/drawing/TextMesh.h"
#include "platform/sound/Audio.h"
#include "tests/support/MatchOfTest.h"
#include "tests/support/RestingState.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <array>

namespace {

constexpr int32_t AnyId = 0, NoOwner = 0; // of new tiles, whose owner the bag sets

// GoogleTest builds a new fixture for each test, so no tile, effect or elapsed time carries over
// from one test to the next.
class TileEffectsTest : public testing::Test {
protected:
    // Creates the effect at the origin and hands it the tiles' scene objects as targets. These are
    // added after the effect has been instantiated but before the world is stepped again, so a
    // test must not step in between. The result may be ignored, as in the tests that look at the
    // tile alone.
    static Ref<BaseEffect> Play(std::string_view name, const std::vector<ActiveLetterTile*>& targets,
                                bool isLocalPlayer = true)
    {
        const Ref<BaseEffect> effect = EffectFactory::InstantiateEffect(name, {0, 0, 0}, isLocalPlayer);
        for (ActiveLetterTile* tile : targets)
            effect->targets.emplace_back(tile->GetObject());
        return effect;
    }

    MatchOfTest match;
};

} // namespace

// The effect is played on a tile in the hand and on one that is locked on the board. The first
// must end exactly in its slot, face up and at full size, and the second must stay locked.
TEST_F(TileEffectsTest, ADrawnTileAppearsInItsSlot)
{
    ActiveLetterTile& tile =
        match.bag.InstantiateNewTile(match.player, std::make_shared<Tile>(u'A', /*score=*/1, AnyId, NoOwner));
    match.hand.AddToHand(tile, /*initialDrawAnimation=*/false); // the effect shows how the tile appears
    ActiveLetterTile& laid = match.LayLocked(7, 7, u'B');
    match.world.Run(1);
    EXPECT_NE(tile.GetTransform().GetLocalPosition(), Vector3(0, 0, 0)) << "the tile must wait for its effect";

    const Ref<BaseEffect> effect = Play("DrawTileEffect", {&tile}), onBoard = Play("DrawTileEffect", {&laid});
    match.world.Run(2);
    EXPECT_EQ(tile.GetTransform().GetLocalPosition(), Vector3(0, 0, 0));
    EXPECT_EQ(tile.GetTransform().GetLocalScale(), Vector3(1, 1, 1));
    EXPECT_FALSE(tile.IsFaceDown());
    EXPECT_TRUE(laid.IsLockedOnBoard());
    // Both references must be empty: two seconds are enough for the effects to finish and to
    // destroy their objects.
    EXPECT_FALSE(effect || onBoard);
}

// The label counts from the old score to the new one while the tile grows, and then the tile
// shrinks back to its earlier pose.
TEST_F(TileEffectsTest, AGrowingTileCountsUpAndComesToRest)
{
    ActiveLetterTile& tile = match.Deal(u'A', /*score=*/1);
    match.world.Run(2);
    const Transform& node = tile.GetAnimationNode();
    // Copies of the pose at rest, taken before the effect starts, since `node` refers to the live
    // transform.
    const Vector3 position = node.GetLocalPosition(), scale = node.GetLocalScale();
    // Changes the score in the tile's data while the label still shows 1, which gives the effect a
    // range from 1 to 10 to count through.
    tile.GetTile()->m_score = 10;
    Play("TileGrowEffect", {&tile});
    // Waits for so many seconds, and returns the score that the tile then shows.
    const auto waitForScore = [&](double seconds) {
        match.world.Run(seconds);
        return tile.GetScoreTextMesh().GetText();
    };
    // The waits add up, so the order of these calls matters: the label shows 3 after 0.2 seconds,
    // 6 after 0.9 and 10 after 1.5.
    EXPECT_EQ(waitForScore(0.2), "3");
    EXPECT_EQ(waitForScore(0.7), "6");
    EXPECT_EQ(waitForScore(0.6), "10");
    // The tile is still enlarged at the moment when the count is complete. The two further seconds
    // below give it time to shrink.
    EXPECT_GT(node.GetLocalScale().x, 1.5f * scale.x);
    match.world.Run(2);
    EXPECT_NEAR(node.GetLocalPosition().y, position.y, 0.01f);
    EXPECT_NEAR(node.GetLocalScale().x, scale.x, 0.001f);
}

// A discarded tile rises for the local player and sinks for the other one. A third tile is
// destroyed halfway, which its effect must survive.
TEST_F(TileEffectsTest, DiscardedTilesDissolve)
{
    // These are `Ref`s instead of plain references because the tiles get destroyed during the
    // test, and the checks below ask whether they are gone.
    const Ref<ActiveLetterTile> rising = match.Deal(u'A'), sinking = match.Deal(u'B'), destroyed = match.Deal(u'C');
    match.world.Run(2);
    for (const Ref<ActiveLetterTile>& tile : {rising, sinking, destroyed})
        tile->DiscardTile(ActiveLetterTile::AnimationOptions::None); // stays visible for the effect
    // One height serves for both comparisons, as the tiles were dealt to the same hand.
    const float height = rising->GetTransform().GetPosition().y;
    const Ref<BaseEffect> effect = Play("TileDiscardEffect", {rising.Get()});
    Play("TileDiscardEffect", {sinking.Get()}, /*isLocalPlayer=*/false);
    Play("TileDiscardEffect", {destroyed.Get()});
    match.world.Run(0.8);
    EXPECT_GT(rising->GetTransform().GetPosition().y, height + 100);
    EXPECT_LT(sinking->GetTransform().GetPosition().y, height);
    destroyed->GetObject().Destroy();
    match.world.Run(1);
    // After 1.8 seconds in all, the effects have destroyed their tiles. The effect's own object
    // lives longer than its tile and is gone after 5.8 seconds.
    EXPECT_FALSE(rising || sinking);
    EXPECT_TRUE(effect) << "the dust has had no time to settle";
    match.world.Run(4);
    EXPECT_FALSE(effect);
}

// Three tiles are whirled up: one that belongs to a square, one that belongs to the hand, and one
// that is laid on another square during its flight. Each must end where it belongs at that time,
// not where it was when the effect began.
TEST_F(TileEffectsTest, TilesWhirlAndFlyToWhereTheyBelong)
{
    ActiveLetterTile &inWord = match.Deal(u'A'), &inHand = match.Deal(u'B'), &movedByPlayer = match.Deal(u'C');
    match.world.Run(2);
    match.hand.RemoveFromHand(inWord);
    BoardSquare& square = match.board.GetSquare(4, 4);
    // Assigns the tile to the square without announcing a change of the board, so that the
    // announcement can be expected from the landing instead.
    square.SetContainedTileWithoutPlacement(&inWord, /*sendSquareModified=*/false);

    // The effects of one booster share its state.
    constexpr int32_t AnySeed = 1;
    const auto state =
        std::make_shared<BoosterExecutionState>(AnySeed, /*executedByLocalPlayer=*/true, /*wrapper=*/nullptr);
    const Ref<BaseEffect> tussle = Play("TileTussleEffect", {&inWord, &inHand, &movedByPlayer});
    const Ref<BaseEffect> lightning = Play("TileLightningTussleEffect", {&inWord, &inHand, &movedByPlayer});
    const Ref<BaseEffect> trail = Play("TileParticleTrail", {&inWord});
    // The state is set after `Play` but before the next step, so the effects have it from their
    // first frame on.
    for (const Ref<BaseEffect>& effect : {tussle, lightning, trail})
        effect->executionState = state;
    match.world.Run(1.2);
    EXPECT_GT(inHand.GetTransform().GetPosition().y, match.hand.GetTransform().GetPosition().y + 100);
    // The tile changes its place while the effects still have it as a target, so they must not
    // carry it back to the hand.
    match.hand.RemoveFromHand(movedByPlayer);
    match.board.GetSquare(0, 0).SetContainedTile(&movedByPlayer);

    int boardChanges = 0;
    // Subscribes after `movedByPlayer` has been laid, so a change announced by that move isn't
    // counted.
    match.board.OnBoardChanged.Add(&square, [&] { ++boardChanges; });
    // The sounds posted so far are the baseline, and the check below looks at the difference. Two
    // effects whirl the same tiles, yet just two more landings may be heard, one for `inWord` and
    // one for `inHand`, not four.
    const int landed = Audio::CountPosted("TILE_LAND");
    match.world.Run(3);
    EXPECT_EQ(Audio::CountPosted("TILE_LAND"), landed + 2)
        << "the tile that was moved to the board meanwhile must not be heard";
    // Local values are relative to the tile's parent, so the same numbers fit a tile in the hand
    // and one on a square. A rotation whose `w` is 1 is no rotation at all.
    for (const ActiveLetterTile* tile : {&inWord, &inHand, &movedByPlayer}) {
        EXPECT_NEAR(tile->GetTransform().GetLocalPosition().y, 0, 0.01f);
        EXPECT_NEAR(tile->GetTransform().GetLocalScale().x, 1, 0.001f);
        EXPECT_NEAR(tile->GetTransform().GetLocalRotation().w, 1, 0.001f);
    }
    EXPECT_EQ(square.GetCurrentTile(), &inWord);
    EXPECT_TRUE(inHand.IsInHand());
    EXPECT_EQ(boardChanges, 1) << "the board must score the word once its tile has landed";
    match.world.Run(2);
    EXPECT_FALSE(tussle || lightning || trail);

    Play("TileTussleEffect", {&inHand});
    match.world.Run(1);
    // A single frame of 60 seconds jumps far past the end of the effect, which must still leave
    // the tile in its resting state.
    match.world.Step(60); // the device has slept
    match.world.Run(1);
    EXPECT_EQ(RestingState::FindFaults(inHand), "");
}

// The score labels fly up with their old values and return with the new ones, so the text must
// change during the flight and not at the start.
TEST_F(TileEffectsTest, TossedPointsComeBackWithTheirNewValues)
{
    ActiveLetterTile &tile = match.Deal(u'A', /*score=*/1), &other = match.Deal(u'B', /*score=*/2);
    const Ref<ActiveLetterTile> destroyed = match.Deal(u'C', /*score=*/3);
    match.world.Run(2);
    const Transform& label = tile.GetScoreTextMesh().GetTransform();
    // A world position, copied while the label rests on its tile, to compare with the height in
    // flight and after the return.
    const Vector3 position = label.GetPosition();
    tile.GetTile()->m_score = 7;
    const Ref<BaseEffect> effect = Play("ScoreTussleEffect", {&tile, &other, destroyed.Get()});
    match.world.Run(2);
    EXPECT_GT(label.GetPosition().y, position.y + 100);
    EXPECT_EQ(tile.GetScoreTextMesh().GetText(), "1");
    // Destroys one target while its label is in the air. The effect must still bring back the
    // label of `tile` and then end.
    destroyed->GetObject().Destroy();
    match.world.Run(3);
    EXPECT_NEAR(label.GetPosition().y, position.y, 0.01f);
    EXPECT_EQ(tile.GetScoreTextMesh().GetText(), "7");
    match.world.Run(3);
    EXPECT_FALSE(effect);
}

// The effects run one after the other on the same tile and are compared with one pose taken before
// the loop, so a small offset left by one of them would also show in the next round.
TEST_F(TileEffectsTest, LiftedTilesComeBack)
{
    ActiveLetterTile& tile = match.Deal(u'A', /*score=*/10);
    match.world.Run(2);
    const Transform& node = tile.GetAnimationNode();
    const Vector3 position = node.GetPosition(), scale = node.GetScale();
    for (const char* name : {"TileAscendEffect", "TileSlamEffect", "TileHooverAndSlamEffect"}) {
        SCOPED_TRACE(name);
        Play(name, {&tile});
        // After 0.9 seconds the tile must be visibly raised. Without this check an effect that
        // does nothing would pass, since the later ones ask for the original pose.
        match.world.Run(0.9);
        EXPECT_GT(node.GetPosition().y, position.y + 5);
        match.world.Run(3);
        EXPECT_NEAR(node.GetPosition().y, position.y, 0.01f);
        EXPECT_NEAR(node.GetScale().x, scale.x, 0.001f);
        EXPECT_EQ(tile.GetScoreTextMesh().GetText(), "10");
    }
}

// The other player's hand lies at the upper edge of the screen.
TEST_F(TileEffectsTest, TheOtherPlayersTilesStayOnTheScreen)
{
    ActiveLetterTile& tile =
        match.bag.InstantiateNewTile(match.opponent, std::make_shared<Tile>(u'A', /*score=*/10, AnyId, NoOwner));
    match.opponent.GetPlayerHand().AddToHand(tile);
    match.world.Run(2);
    // The width of the tile at rest, against which its growth is measured below.
    const float size = tile.GetTilebackMesh().GetBounds().GetSize().x;
    for (const char* name : {"TileGrowEffect", "TileAscendEffect", "TileSlamEffect", "TileHooverAndSlamEffect"}) {
        SCOPED_TRACE(name);
        Play(name, {&tile});
        // Both extremes are collected over 240 frames, because the highest and the largest moment
        // needn't fall on the same frame. The height starts far below the screen, so the first
        // frame replaces it.
        float highest = -1000, largest = 0;
        for (int frame = 0; frame < 240; ++frame) {
            match.world.Step();
            const Bounds bounds = tile.GetTilebackMesh().GetBounds();
            highest = std::max(highest, bounds.max.y);
            largest = std::max(largest, bounds.GetSize().x);
        }
        // The origin lies in the middle of the screen, so half of the design height is its upper
        // edge.
        EXPECT_LT(highest, Screen::DesignSize.y / 2);
        // The tile must still grow by more than a tenth, so an effect can't stay on the screen
        // simply by leaving the tile as it is.
        EXPECT_GT(largest, 1.1f * size);
    }
}

// Effects are interrupted by other effects, by moves of their tiles, and by the sleep of the device.
TEST_F(TileEffectsTest, InterruptedTilesComeToRest)
{
    constexpr std::array Names = {"TileGrowEffect",          "TileAscendEffect", "TileSlamEffect",
                                  "TileHooverAndSlamEffect", "VolatileEffect",   "ScoreTussleEffect"};
    std::vector<ActiveLetterTile*> tiles;
    // Plays the effect with that index on the tile with that index, which has got a new score.
    const auto play = [&](size_t effect, size_t tile) {
        // The score rises at each start, so a label that an interrupted effect has left at an old
        // value is found as a fault.
        tiles[tile]->GetTile()->m_score += 10;
        Play(Names[effect], {tiles[tile]});
    };
    // Steps in coarse frames of a tenth of a second, so the effects must also cope with low frame
    // rates.
    const auto run = [&](float seconds) {
        for (float time = 0; time < seconds; time += 0.1f)
            match.world.Step(0.1);
    };
    // Gives the effects time to end, raises the end of the turn as the match would, and checks the
    // tiles after some more time.
    const auto settle = [&] {
        run(4);
        match.flow.OnTurnEnd(*match.flow.GetCurrentTurn());
        run(3);
        // Tiles that share a first effect lie next to each other in the list. With 36 tiles this
        // is 6, so tile 15 is reported under 15 / 6 = 2, "TileSlamEffect". With 6 tiles it is 1.
        const size_t tilesPerEffect = tiles.size() / Names.size();
        for (size_t i = 0; i < tiles.size(); ++i)
            EXPECT_EQ(RestingState::FindFaults(*tiles[i]), "") << "after " << Names[i / tilesPerEffect];
    };

    // Each effect is interrupted by each other one: a tile for each pair.
    for (size_t first = 0; first < Names.size(); ++first)
        for (size_t second = 0; second < Names.size(); ++second)
            tiles.push_back(&match.LayLocked(static_cast<int>(first), static_cast<int>(second), u'A'));
    // The index holds the pair: the quotient is the first effect and the remainder the second.
    // Tile 15 starts with effect 2 and is interrupted by 15 % 6 = 3, "TileHooverAndSlamEffect".
    // Pairs of an effect with itself are included.
    for (size_t i = 0; i < tiles.size(); ++i)
        play(i / Names.size(), i);
    // The three parts catch the first effects at different ages, about 0.7, 1.4 and 2.1 seconds
    // after their start. Tile 15 belongs to part 0, as 15 % 3 = 0.
    for (size_t part = 0; part < 3; ++part) { // interrupts a third of the tiles at a time
        run(0.7f);
        for (size_t i = part; i < tiles.size(); i += 3)
            play(i % Names.size(), i);
    }
    settle();

    tiles.clear();
    for (size_t i = 0; i < Names.size(); ++i)
        tiles.push_back(&match.Deal(u'A'));
    // The order matters, as the same tiles go through the whole list: the first entry lays them on
    // the board, the second takes them back from there, and the third shuffles them in the hand.
    const std::initializer_list<std::function<void()>> interruptions = {
        [&] {
            for (size_t i = 0; i < tiles.size(); ++i)
                tiles[i]->MoveOpponentTileToSquare(&match.board.GetSquare(8, static_cast<int>(i)));
        },
        [&] { match.board.ReturnTilesToHand(); }, [&] { match.hand.Shuffle(/*raiseTile=*/true); },
        [&] { match.world.Step(60); }, // the device has slept
    };
    for (const auto& interrupt : interruptions) {
        // Here tile and effect have the same index, so each interruption meets each of the effects
        // once.
        for (size_t i = 0; i < tiles.size(); ++i)
            play(i, i);
        run(1);
        interrupt();
        settle();
    }
}

// Sparks stay with a tile that moves, and end after it is destroyed. The continuous sparks appear
// just for the local player's boosters.
TEST_F(TileEffectsTest, SparksFollowTheirTile)
{
    const Ref<ActiveLetterTile> tile = match.Deal(u'A');
    match.world.Run(2);
    const Ref<BaseEffect> burst = Play("TileParticleBurstEffect", {tile.Get()});
    const Ref<BaseEffect> own = Play("TileParticleSparks", {tile.Get()}),
                          other = Play("TileParticleSparks", {tile.Get()}, /*isLocalPlayer=*/false);
    match.world.Run(0.2);
    // Moves the tile by a jump instead of an animation. A tenth of a second later, the effects
    // must be within 20 units of its new height.
    tile->GetTransform().SetPosition({100, 200, 0});
    match.world.Run(0.1);
    for (const Ref<BaseEffect>& effect : {burst, own}) {
        EXPECT_NEAR(effect->GetTransform().GetPosition().y, 200, 20);
        EXPECT_GT(effect->GetComponentInChildren<ParticleSystem>()->GetCount(), 0u);
    }
    EXPECT_FALSE(other) << "a booster of the other player has made sparks";
    // With their target gone, the effects must still end by themselves.
    tile->GetObject().Destroy();
    match.world.Run(4);
    EXPECT_FALSE(burst || own);
}
