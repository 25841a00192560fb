#include "match/clock/TimerMesh.h"
#include "match/clock/TurnTimer.h"
#include "platform/drawing/Camera.h"
#include "platform/drawing/Material.h"
#include "platform/drawing/MeshRenderer.h"
#include "platform/drawing/Screen.h"
#include "platform/sound/Audio.h"
#include "tests/support/MatchOfTest.h"
#include "ui/activators/SceneObjectExtensions.h"
#include "ui/texts/LanguageProvider.h"
#include "ui/texts/LanguageSelection.h"

#include <gtest/gtest.h>

namespace {

class TurnTimerTest : public testing::Test {
protected:
    // Starts the clock, with `duration` seconds at most, in a turn that began `ago` seconds ago and lasts `length`
    // seconds in the room.
    void Start(float ago, float length, float duration = 30)
    {
        GameState& state = match.flow.GetGameState();
        state.m_currentTurnStatedAtTick = match.room->GetCurrentRoomTime() - static_cast<int64_t>(ago * 1000);
        state.m_currentTurnWillEndAtTick = state.m_currentTurnStatedAtTick + static_cast<int64_t>(length * 1000);
        timer.EnableCountdown(duration);
    }
    void ExpectLeft(float seconds) { EXPECT_NEAR(timer.GetCountDown(), seconds, 0.06f); }
    bool IsShown(std::string_view part) { return SceneObjectExtensions::IsActivated(*timer.GetObject().Find(part)); }
    // Whether the bar has this texture, or is fading to it.
    bool Shows(std::string_view picture)
    {
        const Material& material = timer.GetTimerMesh().GetComponent<MeshRenderer>()->GetMaterial();
        return material.GetTexture("_SecondaryTex")->GetPixel(32, 32) == Texture::Load(picture)->GetPixel(32, 32);
    }
    bool HasSubmitted() { return match.room->GetCurrentState<GameState>(GameState::GetGameStateId()).has_value(); }

    MatchOfTest match;
    TurnTimer& timer = match.flow.GetTurnTimer();
};

} // namespace

TEST_F(TurnTimerTest, CountsToTheTurnsEndInTheRoomFromThirtySecondsAtMost)
{
    const struct {
        float ago, length, left;
        bool barStartsFull;
    } cases[] = {{3, 32, 29, true}, {3, 90, 30, true}, {12, 90, 30, false}};
    for (const auto& [ago, length, left, barStartsFull] : cases) {
        Start(ago, length);
        ExpectLeft(left);
        EXPECT_EQ(timer.GetStartTime() == match.room->GetCurrentRoomTime(), barStartsFull) << ago;
    }
    // The bar starts full if the device starts its clock within 10 seconds after the turn's beginning. In the last case
    // it was 2 seconds too late. So the whole bar, of 690 units, stands for 32 seconds, of which 30 were left.
    match.world.Run(3);
    const float bar = timer.GetTimerMesh().GetTimerPosition().x - timer.GetTimerMesh().GetTransform().GetPosition().x;
    EXPECT_NEAR(bar, 690 * 27 / 32.0f, 2); // 27 seconds are left
}

TEST_F(TurnTimerTest, ChangesItsColorAndWarns)
{
    int turnedRed = 0;
    timer.OnTimerTurnedRed.Add(&timer, [&] { ++turnedRed; });
    // The bar turns yellow (clock_sun) when 30 seconds are left, and red (clock_rowan) at 20. It warns from 10 on, and
    // from 4 on the edges of the screen glow, too.
    Start(0, 31, 31);
    EXPECT_TRUE(Shows("clock_go"));
    match.world.Run(1.5);
    EXPECT_TRUE(Shows("clock_sun"));
    match.world.Run(10);
    EXPECT_TRUE(Shows("clock_rowan"));
    EXPECT_EQ(turnedRed, 1);
    EXPECT_FALSE(IsShown("warning"));
    match.world.Run(10);
    EXPECT_TRUE(IsShown("warning"));
    EXPECT_FALSE(IsShown("edges"));
    EXPECT_EQ(Audio::CountPosted("RUNNING_OUT_OF_TIME"), 1);

    // While the clock is frozen, the bar is blue and gives no warning. Then it turns red once more.
    timer.FreezeTime(10);
    match.world.Run(9.5);
    ExpectLeft(9.5f);
    EXPECT_TRUE(Shows("clock_frost"));
    EXPECT_FALSE(IsShown("warning"));
    match.world.Run(1.5);
    ExpectLeft(8.5f);
    EXPECT_EQ(turnedRed, 2);
    EXPECT_TRUE(IsShown("warning"));
    match.world.Run(5);
    EXPECT_TRUE(IsShown("edges"));

    timer.AddTime(20);
    match.world.Step();
    EXPECT_FALSE(IsShown("warning") || IsShown("edges")) << "the warnings go on although time was added";
    timer.PauseTime(2);
    match.world.Run(2);
    ExpectLeft(23.5f); // 8.5 - 5 + 20: the pause takes nothing
    EXPECT_FALSE(HasSubmitted());

    timer.DisableCountdown();
    match.world.Run(1);
    EXPECT_TRUE(Shows("clock_rest")) << "between turns the bar must be at rest";
}

TEST_F(TurnTimerTest, IsSilentOnceTheMatchHasBeenLeft)
{
    Start(0, 5);
    match.world.Run(1);
    ASSERT_EQ(Audio::Posted().back().name, "RUNNING_OUT_OF_TIME");
    timer.GetObject().Destroy();
    match.world.Step();
    EXPECT_EQ(Audio::Posted().back().name, "STOP_RUNNING_OUT_OF_TIME");
}

TEST_F(TurnTimerTest, EndsTheLocalPlayersTurnWhenTheTimeIsOver)
{
    match.Lay(0, 0, 'Q');
    match.player.SetTurnStart(0);
    Start(0, 90);
    // In spite of its name, the function adds time after a delay: here -65 seconds, more than are left, after a second.
    timer.RemoveTimeWithDelay(-65, 1);
    match.world.Run(0.9);
    EXPECT_FALSE(HasSubmitted());
    match.world.Run(0.2);
    ASSERT_TRUE(HasSubmitted());
    EXPECT_EQ(match.SentState().m_player1Score, 0) << "the single Q is no word";
    EXPECT_EQ(match.SentState().m_turnsToRun.size(), 9u) << "not just the first of ten turns has ended";
    EXPECT_FALSE(timer.IsCountDownRunning());
    EXPECT_EQ(Audio::CountPosted("TIME_RAN_OUT"), 1);
    EXPECT_TRUE(IsShown("times_up/banner"));
    match.world.Run(3);
    EXPECT_FALSE(IsShown("times_up/banner"));
}

TEST_F(TurnTimerTest, NeverShowsMoreTimeThanTheRoomGives)
{
    Start(0, 40);
    timer.RemoveTimeWithDelay(30, 1); // in spite of its name, this adds 30 seconds, after one second
    match.world.Run(1.1);
    ExpectLeft(38.9f); // of the room's 40
}

// The room doesn't wait for the device.
TEST_F(TurnTimerTest, IsFrozenNoLongerThanItShouldIfTheDeviceSleeps)
{
    Start(0, 100, 60);
    // The clock stands still for 10 seconds of each sleep.
    for (const auto& [sleep, left] : {std::pair(40.0, 30.0f), {39.5, 0.5f}}) {
        timer.FreezeTime(10);
        match.world.Step();
        match.world.Step(sleep);
        ExpectLeft(left);
    }
}

// A guided match waits for a player who has put the device aside, and can be paused again.
TEST_F(TurnTimerTest, StaysPausedWhileTheDeviceSleeps)
{
    Start(0, 100, 60);
    for (const double slept : {50, 19}) { // longer and shorter than the pause
        timer.PauseTime(20);
        match.world.Step();
        match.world.Step(slept);
        ExpectLeft(60);
    }
}

TEST_F(TurnTimerTest, DoesNotEndTheTurnOfAnOpponentOnAnotherDevice)
{
    match.BeginTurn(1);
    Start(0, 5);
    EXPECT_TRUE(Shows("clock_rest")) << "in the opponent's turn the bar must be at rest";
    match.world.Run(1);
    EXPECT_TRUE(IsShown("warning"));
    match.world.Run(5);
    ExpectLeft(-1); // the time has been over for a second
    EXPECT_FALSE(HasSubmitted());
    EXPECT_FALSE(IsShown("edges") || IsShown("warning"));
    EXPECT_EQ(Audio::Posted().back().name, "STOP_RUNNING_OUT_OF_TIME")
        << "the warning must not sound until the room answers: that may take long";
}

TEST_F(TurnTimerTest, IsDrawn)
{
    SceneObject::Create("camera").AddComponent<Camera>();
    SceneObject::Create("texts").AddComponent<LanguageProvider>();
    LanguageSelection::SetLocaliseFileFromLanguage();
    Start(0, 30);
    match.world.Run(14);
    EXPECT_TRUE(std::filesystem::exists(Screen::Save("turn_clock")));
    timer.AddTime(-13); // leaves 3 seconds
    match.world.Run(1);
    EXPECT_TRUE(std::filesystem::exists(Screen::Save("turn_clock_at_its_end")));
    timer.FreezeTime(5);
    match.world.Run(1);
    EXPECT_TRUE(std::filesystem::exists(Screen::Save("turn_clock_frozen")));
    timer.FreezeTime(-5); // ends the freezing
    timer.AddTime(-5);    // more than is left
    match.world.Run(0.5);
    EXPECT_TRUE(std::filesystem::exists(Screen::Save("times_up")));
}
