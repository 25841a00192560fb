#include "boosters/BoosterExecutor.h"
#include "match/players/ShuffleButton.h"
#include "match/players/SubmitButton.h"
#include "match/state/MatchBroadcasts.h"
#include "platform/drawing/Sprite.h"
#include "tests/support/HudOfTest.h"

namespace {

struct ButtonMatch : HudOfTest {
    static constexpr Vector2 SubmitPosition{279, -585};

    ButtonMatch() : HudOfTest({"DE"}) {} // the only valid word

    void TapSubmit() { Tap(SubmitPosition.x, SubmitPosition.y); }
    void TapShuffle() { Tap(-295, -585); }
    bool HasSubmitted() const { return room->GetCurrentState<GameState>(GameState::GetGameStateId()).has_value(); }
    std::string ShuffleFace() const { return std::string(Find<Sprite>("hud/bottom/shuffle/up").GetSprite()); }

    SubmitButton& submit = *flow.GetSubmitButton();
};

using States = SubmitButton::ButtonStates; // in the state `Highlight`, the button is green

} // namespace

TEST(SubmitButton, ShowsWhetherTheTilesFormAWordAndSubmitsIt)
{
    ButtonMatch match;
    match.player.SetTurnStart(0);
    match.MatchOfTest::BeginTurn(0); // unlike `HudOfTest::BeginTurn`, doesn't wait until the button has appeared
    EXPECT_EQ(match.submit.GetState(), States::Yellow);
    match.TapSubmit(); // too early: the button is still appearing
    EXPECT_EQ(Audio::CountPosted("WORD_SUBMIT_INVALID"), 0);
    match.world.Run(0.5);
    match.TapSubmit();
    EXPECT_EQ(Audio::CountPosted("WORD_SUBMIT_INVALID"), 1);
    EXPECT_EQ(match.submit.GetState(), States::Yellow);
    EXPECT_TRUE(match.submit.IsInteractable());

    match.Lay(4, 4, u'D');
    EXPECT_EQ(match.submit.GetState(), States::Yellow);
    match.Lay(5, 4, u'E');
    EXPECT_EQ(match.submit.GetState(), States::Highlight);
    match.world.Run(0.3);
    Screen::Save("submit_valid");

    Touch::Press(0, 0); // a touch that begins beside the button is no click
    match.world.Step();
    Touch::Move(ButtonMatch::SubmitPosition.x, ButtonMatch::SubmitPosition.y);
    Touch::Release();
    match.world.Run(0.1);
    EXPECT_FALSE(match.HasSubmitted());
    match.TapSubmit();
    EXPECT_TRUE(match.HasSubmitted());
    match.TapSubmit(); // must not end the turn a second time
    match.BeginTurn(1);
    EXPECT_EQ(match.submit.GetState(), States::OpponentsTurn);
    EXPECT_EQ(Audio::CountPosted("SUBMIT_BUTTON_END_YOUR_TURN"), 1);
    match.Lay(4, 5, u'X'); // tiles in the opponent's turn don't change the button
    match.TapSubmit();
    EXPECT_EQ(match.submit.GetState(), States::OpponentsTurn);
}

TEST(SubmitButton, IsOffAfterATurnThatWasNotSubmittedWithIt)
{
    ButtonMatch match;
    match.BeginTurn(0);
    match.Lay(4, 4, u'D');
    match.Lay(5, 4, u'E');
    match.BeginTurn(1);
    EXPECT_EQ(match.submit.GetState(), States::OpponentsTurn);
    EXPECT_FALSE(match.submit.IsInteractable());
    EXPECT_EQ(Audio::CountPosted("SUBMIT_BUTTON_END_YOUR_TURN"), 1);
}

// The end of the turn is shown only when the room has answered. Until then the button is still green.
TEST(SubmitButton, IgnoresPressesOnceTheTimeIsOver)
{
    for (const bool wasHeld : {false, true}) { // whether the finger was already on the button when the time ran out
        ButtonMatch match;
        int clicks = 0;
        match.player.OnSubmitButtonClicked.Add(&match.player, [&clicks] { ++clicks; });
        match.BeginTurn(0);
        match.world.Run(0.5);
        match.Lay(4, 4, u'D');
        match.Lay(5, 4, u'E');
        match.world.Run(0.5);
        if (wasHeld) Touch::Press(ButtonMatch::SubmitPosition.x, ButtonMatch::SubmitPosition.y);
        match.world.Run(0.1);
        match.flow.SubmitLocalPlayer(HudOfTest::LocalId, /*timeRanOut=*/true);
        if (wasHeld) Touch::Release();
        match.TapSubmit();
        match.world.Run(0.5);
        EXPECT_EQ(clicks, 0) << "a press counted after the turn was over";
        EXPECT_EQ(Audio::CountPosted("WORD_SUBMIT_INVALID"), 0);
        EXPECT_EQ(match.submit.GetState(), States::Highlight)
            << "the button has changed before the turn's end is shown";
        match.BeginTurn(1);
        EXPECT_EQ(match.submit.GetState(), States::OpponentsTurn);
    }
}

TEST(ShuffleButton, ReturnsThePendingTilesOrShuffles)
{
    ButtonMatch match;
    match.world.Run(3); // no shuffle is sent in the first two seconds of a match
    match.BeginTurn(0);
    for (const char16_t letter : {u'A', u'B', u'C'})
        match.Deal(letter);
    match.Lay(4, 4, u'D');
    EXPECT_EQ(match.ShuffleFace(), "board_return_button");
    match.TapShuffle();
    EXPECT_TRUE(match.board.FindPlayedTiles().empty());
    EXPECT_EQ(match.hand.GetNumberOfTilesInHand(), 4);
    EXPECT_EQ(match.ShuffleFace(), "board_shuffle_button");
    EXPECT_TRUE(match.room->broadcasts.contains("ReturnAllTilesBroadcast"));

    // Shuffles are sent every two seconds at most, each time with the whole order.
    const auto latestSent = [&match] { return match.room->broadcasts["ShuffleTilesBroadCast"]; };
    match.TapShuffle();
    const auto first = latestSent();
    match.Deal(u'E');
    match.TapShuffle();
    EXPECT_EQ(latestSent(), first) << "two shuffles were sent within two seconds";
    EXPECT_EQ(Audio::CountPosted("TILE_SHUFFLE"), 2);
    match.world.Run(2);
    match.TapShuffle();
    ShuffleTilesBroadCast order;
    order.FromBytes(latestSent());
    ASSERT_EQ(order.m_tiles.size(), 5u);
    for (size_t i = 0; i < 5; ++i)
        EXPECT_EQ(order.m_tiles[i]->m_id, match.hand.GetAllTiles()[i]->m_id);
}

TEST(ShuffleButton, ChangesItsIconButIgnoresClicksWhileDisabled)
{
    ButtonMatch match;
    match.BeginTurn(0);
    match.Find<ShuffleButton>().Disable();
    match.Lay(4, 4, u'D');
    match.TapShuffle();
    EXPECT_EQ(match.ShuffleFace(), "board_return_button");
    EXPECT_EQ(match.board.FindPlayedTiles().size(), 1u);
    match.Find<ShuffleButton>().Enable();
    match.TapShuffle();
    EXPECT_TRUE(match.board.FindPlayedTiles().empty());

    match.Lay(4, 4, u'D');
    match.player.FinishTurn();
    match.world.Step();
    EXPECT_EQ(match.ShuffleFace(), "board_shuffle_button") << "the button offers to return tiles after the turn's end";
}
