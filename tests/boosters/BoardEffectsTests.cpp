/*
 * Checks when the board shows what a booster has changed. The squares change at once, but their
 * pictures must follow only with the effects. The fixture plays one of four boosters through the
 * executor, and WronglyShownSquares compares the state of each square with its picture: an empty
 * string means that they agree, anything else that a change is still hidden. The tests run the
 * world to chosen moments and expect one or the other. The last test does the same for a glowing
 * tile, without the fixture.
 */
#include "boosters/BoosterExecutor.h"
#include "boosters/effects/BaseEffect.h"
#include "boosters/effects/EffectFactory.h"
#include "match/board/ActiveBoardBlocker.h"
#include "match/state/ExecutableBooster.h"
#include "platform/drawing/Camera.h"
#include "platform/drawing/Screen.h"
#include "platform/drawing/Sprite.h"
#include "services/boosters/BoosterLoader.h"
#include "tests/support/MatchOfTest.h"

#include <gtest/gtest.h>

namespace {

class BoardEffects : public testing::TestWithParam<const char*> {
protected:
    BoardEffects()
    {
        // The loader has to exist, and gets half a second, before a booster is looked up by its
        // name below.
        SceneObject::Instantiate("booster_loader");
        SceneObject::Create("camera").AddComponent<Camera>();
        for (const Ref<BoardSquare>& square : match.board.GetAllBoardSquares())
            square->SetupBonusSquareSprites();
        match.world.Run(0.5);
        original = BoosterLoader::Instance()->GetBoosterWithName(GetParam());
    }

    // Plays the booster as the other player, on three squares of that row.
    void Play(const Booster& booster, int row = 5)
    {
        const auto record = std::make_shared<ExecutableBooster>();
        // Works on a copy, so that a test can pass a booster it has altered.
        record->SetBooster(std::make_shared<Booster>(booster));
        record->m_seed = 7; // any
        // For row 5, these are the squares (2, 5), (4, 5) and (6, 5).
        for (const int x : {2, 4, 6})
            record->m_targets.emplace_back(Ref(match.board.GetSquare(x, row)));
        // A failure ends only this function; the calling test continues.
        ASSERT_TRUE(BoosterExecutor::Of(match.flow)
                        .ExecuteBooster(record, BoosterEventType::OnActivete, /*executedByLocalPlayer=*/false,
                                        /*executedByBot=*/false));
    }
    // Lists the squares whose picture doesn't show their bonus or blocker.
    std::string WronglyShownSquares() const
    {
        std::string found;
        for (const Ref<BoardSquare>& square : match.board.GetAllBoardSquares()) {
            const auto* picture = square->GetObject().Find("bonus_place/bonus")->GetComponent<Sprite>();
            const int letter = square->GetLetterMultiplier(), word = square->GetWordMultiplier();
            // The first match counts: the start tile comes before any multiplier, and a word bonus
            // before a letter bonus. A word multiplier of 3 gives "square_3w", a letter multiplier
            // of 2 alone "square_2l". A multiplier of 1 is no bonus, and no picture is expected.
            const std::string expected = square->IsStartTile() ? "square_start"
                                         : word > 1            ? "square_" + std::to_string(word) + "w"
                                         : letter > 1          ? "square_" + std::to_string(letter) + "l"
                                                               : "";
            // A picture that is switched off counts as none, whichever sprite it holds.
            const std::string_view shown = picture->IsActiveAndEnabled() ? picture->GetSprite() : "";
            const ActiveBoardBlocker* blocker = square->GetCurrentBlocker();
            // A blocker that exists but isn't visible makes the square wrong too, even if its
            // bonus is shown correctly.
            if (shown != expected || (blocker && !blocker->IsActiveAndEnabled()))
                found += std::to_string(square->GetX()) + "," + std::to_string(square->GetY()) + " ";
        }
        return found;
    }

    MatchOfTest match;
    std::shared_ptr<const Booster> original;
};

} // namespace

TEST_P(BoardEffects, ShowWhatTheBoosterHasChanged)
{
    // The pictures must be right at the start, or the differences found later would say nothing
    // about the booster.
    EXPECT_EQ(WronglyShownSquares(), "");
    Play(*original);
    match.world.Run(0.1);
    // Here a difference is wanted: the squares have changed, the pictures haven't.
    EXPECT_NE(WronglyShownSquares(), "") << "the change is visible before the effects";
    // The picture is taken 3.8 seconds after the card was played, and the last check is made at
    // 7.8 seconds.
    match.world.Run(3.7);
    Screen::Capture()->WritePng("build/screens/effect_" + std::string(GetParam()) + ".png");
    match.world.Run(4);
    EXPECT_EQ(WronglyShownSquares(), "");
}

TEST_P(BoardEffects, MayBeMissingFromABooster)
{
    // The original is shared and const, so the effects are removed from a copy. With none left to
    // reveal the change, the pictures still have to be right after four seconds.
    Booster plain = *original;
    for (BoosterEvent& event : plain.boosterEvents)
        for (BoosterStage& stage : event.eventStages)
            stage.effects.clear();
    Play(plain);
    match.world.Run(4);
    EXPECT_EQ(WronglyShownSquares(), "");
}

// The effects of an earlier card, which may still run, must not show what the next card has changed.
TEST_P(BoardEffects, ShowNothingBeforeTheCardHasFlownIn)
{
    constexpr float CardFlightDuration = 2.2f;
    const BoosterExecutor& executor = BoosterExecutor::Of(match.flow);
    // Each round uses two new rows, 1 and 2, then 3 and 4, then 5 and 6, so that no card is played
    // on squares that an earlier one has changed.
    for (int row = 1; const float pause : {0.1f, 1.5f, 3.0f}) { // seconds between the two cards
        SCOPED_TRACE(pause);
        Play(*original, row++);
        // The pause is counted from the moment when the executor is free again, not from when the
        // first card was played.
        ASSERT_TRUE(match.world.RunUntil([&] { return !executor.IsBoosterExecuting(); }));
        match.world.Run(pause);
        Play(*original, row++);
        match.world.Step(0.1);
        for (float time = 0; time < CardFlightDuration; time += 0.1f) {
            match.world.Step(0.1);
            // Checked in each step, since a change that is shown too early might be visible only
            // for a moment.
            ASSERT_NE(WronglyShownSquares(), "") << "the change was visible after " << time << " seconds";
        }
        for (int i = 0; i < 80; ++i) // until the effects are over
            match.world.Step(0.1);
        EXPECT_EQ(WronglyShownSquares(), "");
    }
}

// A tile that is discarded at the end of the turn glows until then. If it is still there after that, it looks normal
// again.
TEST(VolatileEffectTest, GlowsUntilTheTurnEnds)
{
    MatchOfTest match;
    SceneObject::Create("camera").AddComponent<Camera>();
    const Ref<ActiveLetterTile> tile = match.Deal(u'A');
    // Lets the tile settle first. The color and position read next are the normal ones it must
    // return to.
    match.world.Run(3);
    const Color plain = tile->GetTilebackgroundMesh().GetColor();
    const Vector3 position = tile->GetAnimationNode().GetLocalPosition();
    const Ref<BaseEffect> effect =
        EffectFactory::InstantiateEffect("VolatileEffect", {0, 0, 0}, /*isLocalPlayer=*/true);
    // The target is added before the world runs again, so that the effect has it from its first
    // step.
    effect->targets.emplace_back(tile->GetObject());
    match.world.Run(1.9);
    Screen::Capture()->WritePng("build/screens/effect_volatile.png");
    match.world.Run(4);
    // After 5.9 seconds the glow must still be there, as the turn hasn't ended yet.
    EXPECT_NE(tile->GetTilebackgroundMesh().GetColor(), plain);
    match.flow.OnTurnEnd(*match.flow.GetCurrentTurn());
    match.world.Run(1);
    // The reference turns false when the effect is gone; it must have removed itself.
    EXPECT_FALSE(effect);
    EXPECT_EQ(tile->GetTilebackgroundMesh().GetColor(), plain);
    EXPECT_NEAR(tile->GetAnimationNode().GetLocalScale().x, 1, 0.01f);
    EXPECT_NEAR(tile->GetAnimationNode().GetLocalPosition().x, position.x, 0.01f);
}

// The names serve both for the lookup in the loader and as the ends of the tests' names, where
// GoogleTest allows only letters, digits and underscores.
INSTANTIATE_TEST_SUITE_P(Boosters, BoardEffects, testing::Values("boulder", "cold_snap", "beacon", "whirlpool"),
                         [](const auto& test) { return std::string(test.param); });
