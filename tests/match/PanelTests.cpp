/*
 * Runs a match with its HUD in a simulated world and compares what the panels, the clock's display
 * and the tooltip show with the expected texts, sprites and colours. The tests change scores,
 * turns, touches or the room's status, let the world run, and then look up the result by its path
 * in the scene. Animated numbers are checked as the sequence of texts that WatchText collects, so
 * their intermediate steps matter and not how long one of them stays.
 */
#include "match/clock/TimeModifierDisplay.h"
#include "match/clock/TimeTrail.h"
#include "match/players/PlayerInfoDisplay.h"
#include "matchscreen/widgets/OpponentConnectionIndicator.h"
#include "matchscreen/widgets/OpponentToolTip.h"
#include "platform/drawing/Sprite.h"
#include "realtime/room/EmulatedRoomHandler.h"
#include "tests/support/HudOfTest.h"
#include "ui/activators/SceneObjectExtensions.h"

#include <limits>

namespace {

constexpr std::string_view Own = "hud/top/player/panel", Other = "hud/top/opponent/panel";

std::string Of(std::string_view panel, const char* part) { return std::string(panel) + "/" + part; }

// Returns the texts that the object shows one after the other in the next `seconds`.
std::vector<std::string> WatchText(HudOfTest& match, const std::string& path, double seconds)
{
    std::vector<std::string> seen;
    for (double passed = 0; passed < seconds; passed += 1.0 / 60) {
        // The step comes before the reading, so a text that the first step replaces is left out: a
        // count from 40 begins with 43 here.
        match.world.Step();
        const std::string now = match.TextAt(path);
        if (seen.empty() || seen.back() != now) seen.push_back(now);
    }
    return seen;
}

} // namespace

TEST(PlayerPanel, CountsToTheScoreAndShowsWhatAWordWouldAdd)
{
    HudOfTest match({"DE"});
    match.BeginTurn(0);
    match.Lay(4, 4, u'D', 2);
    match.Lay(5, 4, u'E', 1);
    EXPECT_EQ(match.TextAt(Of(Own, "pending")), "+" + std::to_string(match.player.GetPendingScore()));
    EXPECT_EQ(match.Find<TextMesh>(Of(Own, "pending")).GetAlpha(), 1);

    match.player.SetScoreUpdateLabel(40);
    match.world.Run(1.5);
    match.player.SetScoreUpdateLabel(57);
    EXPECT_EQ(match.TextAt(Of(Own, "pending")), "+17");
    // From 40 to 57 in five steps of 17 / 5, rounded down, and then the rest.
    EXPECT_EQ(WatchText(match, Of(Own, "score"), 0.5), (std::vector<std::string>{"43", "46", "49", "52", "55", "57"}));

    match.player.SetScoreUpdateLabel(57);
    match.world.Step();
    EXPECT_EQ(match.TextAt(Of(Own, "pending")), "+0");
    match.player.SetScoreUpdateLabel(60);
    match.player.SetScoreUpdateLabel(80); // while the panel still counts to 60
    match.world.Run(1);
    EXPECT_EQ(match.TextAt(Of(Own, "score")), "80");
    match.player.SetScoreUpdateLabel(77); // a correction by the room
    EXPECT_EQ(match.TextAt(Of(Own, "pending")), "-3");

    // The ends of the range make differences that no int32_t can hold: from the lowest score to
    // the highest it is 4294967295. The panel must still arrive at the exact score.
    for (const int32_t score : {std::numeric_limits<int32_t>::min(), std::numeric_limits<int32_t>::max()}) {
        match.player.SetScoreUpdateLabel(score); // such scores could only come from a tampered game
        match.world.Run(1);
        EXPECT_EQ(match.TextAt(Of(Own, "score")), std::to_string(score));
    }
}

TEST(PlayerPanel, AddsThePointsOfACardAfterTheirDelay)
{
    HudOfTest match;
    const auto expectShown = [&match](const char* added, const char* score) {
        // `TextAt` can't tell the added points: it returns nothing once they have faded out.
        EXPECT_EQ(match.Find<TextMesh>(Of(Other, "pending")).GetText(), added);
        EXPECT_EQ(match.TextAt(Of(Other, "score")), score);
    };
    match.opponent.SetScoreUpdateLabel(20);
    match.world.Run(0.5);
    // A call names the new total and adds its difference from the total of the call before, even
    // if that one is still waiting: 32 - 20 = 12 after 1.5 seconds, then 33 - 32 = 1 after 2.5.
    match.opponent.SetScoreUpdateLabel(32, /*delay=*/1.5f);
    match.opponent.SetScoreUpdateLabel(33, /*delay=*/2.5f);
    match.world.Run(0.9); // neither delay is over
    expectShown("+20", "20");
    match.opponent.SetScoreUpdateLabel(56); // a word adds 23 to the 33
    // Now 1.4 seconds have passed since the delayed calls, just short of the first delay. The next
    // two runs end at 1.9 and 2.9 seconds.
    match.world.Run(0.5);
    expectShown("+23", "43"); // 20 + 23: the delayed 12 and 1 are still missing
    match.world.Run(0.5);     // now the first delay is over
    expectShown("+12", "55");
    match.world.Run(1); // and now the second
    expectShown("+1", "56");
}

TEST(PlayerPanel, IsLitInThePlayersTurn)
{
    HudOfTest match;
    match.player.SetScoreUpdateLabel(49);
    match.opponent.SetScoreUpdateLabel(54);
    const auto isLit = [&match](std::string_view panel) {
        return match.Find<TextMesh>(Of(panel, "score")).GetColor() == Color(); // white
    };
    match.ShowPortraits();
    for (int turn = 0; turn < 8; ++turn) {
        match.BeginTurn(turn);
        EXPECT_EQ(isLit(Own), turn % 2 == 0);
        EXPECT_EQ(isLit(Other), turn % 2 == 1);
    }
    // Each panel has a dot for each turn of its player: `highlight` marks those that are over, `active` the current.
    const auto dot = [&match](std::string_view panel, size_t i) {
        return std::string(match.table.Find(Of(panel, "rounds"))->GetChild(i).GetComponent<Sprite>()->GetSprite());
    };
    // The loop has ended in turn 7. The local player has finished the turns 0, 2, 4 and 6, which
    // are dots 0 to 3, and dot 4 is still to come. The opponent has finished 1, 3 and 5, so dot 3
    // is the current one.
    EXPECT_EQ(dot(Own, 3), "round_dot_highlight");
    EXPECT_EQ(dot(Own, 4), "round_dot");
    EXPECT_EQ(dot(Other, 2), "round_dot_highlight");
    EXPECT_EQ(dot(Other, 3), "round_dot_active");
    Screen::Save("match_hud");
}

TEST(TimeModifierDisplay, CountsToTheNewAmountAndSendsItToTheClock)
{
    struct Case {
        int amount;
        std::vector<std::string> countedUp, countedDown;
    };
    // Counting up, step i of 8 shows amount * i / 8 without the fraction: 15 gives 1.875, 3.75 and
    // 5.625, thus +1, +3 and +5. For 5, some steps give the same number, which WatchText lists
    // once. Counting down works alike: -20 in three steps leaves -13.3 and -6.7, thus -13 and -6.
    for (const Case& expected :
         {Case{15, {"+1", "+3", "+5", "+7", "+9", "+11", "+13", "+15"}, {"+15", "+7", "0"}},
          Case{-20, {"-2", "-5", "-7", "-10", "-12", "-15", "-17", "-20"}, {"-20", "-13", "-6", "0"}},
          Case{5, {"0", "+1", "+2", "+3", "+4", "+5"}, {"+5", "0"}}}) {
        HudOfTest match;
        auto& display = match.Find<TimeModifierDisplay>(Own);
        const std::string text = Of(Own, "time/amount");
        constexpr float NoDelay = 0;
        display.StartSequence(display.ShowTime(NoDelay, /*duration=*/1.6f, expected.amount, /*increments=*/8));
        EXPECT_EQ(WatchText(match, text, 2), expected.countedUp);
        EXPECT_EQ(display.GetIconTransform().GetComponent<Sprite>()->GetAlpha(), 1);

        // One step for each full ten and one more: 2 for 15, 3 for -20 and 1 for 5.
        const int steps = std::abs(expected.amount) / 10 + 1; // the number that the boosters use
        // Counts down to 0, with a trail from the clock for each step.
        display.StartSequence(display.DrawTime(NoDelay, /*duration=*/0.08f * static_cast<float>(steps), steps));
        // The countdown takes 0.24 seconds at most. The rest of the time lets the trails arrive,
        // on which the next two checks rely.
        EXPECT_EQ(WatchText(match, text, 1.5), expected.countedDown);
        EXPECT_EQ(Audio::CountPosted("TILE_TRAIL_HIT_TARGET"), steps);
        EXPECT_EQ(Scenes::FindComponent<TimeTrail>(), nullptr) << "a trail has stayed";
        EXPECT_EQ(display.GetIconTransform().GetComponent<Sprite>()->GetAlpha(), 0);
    }
}

TEST(OpponentToolTip, StaysForTwoSecondsAfterATapAndWhileThePanelIsPressed)
{
    HudOfTest match;
    const SceneObject& tooltip = *match.table.Find("hud/top/opponent/tooltip");
    const auto shows = [&tooltip] { return SceneObjectExtensions::IsActivated(tooltip); };
    match.Tap(200, 500); // the opponent's panel
    match.world.Run(1.5);
    EXPECT_TRUE(shows());
    EXPECT_EQ(match.TextAt("hud/top/opponent/tooltip/texts/name"), "BARTHOLOM...");
    Screen::Save("opponent_tooltip");
    match.world.Run(1);
    EXPECT_FALSE(shows());

    Touch::Press(200, 500);
    match.world.Run(3);
    EXPECT_TRUE(shows());
    Touch::Release();
    // Much shorter than two seconds: letting go after a long press must not start the time of a
    // tap.
    match.world.Run(0.3);
    EXPECT_FALSE(shows());
}

TEST(OpponentPanel, ShowsThatTheOpponentIsDisconnected)
{
    using OstrelRTP::ConnectionStatus;
    HudOfTest match;
    const SceneObject& mark = *match.table.Find("hud/top/opponent/offline");
    const auto isMarked = [&](std::string id, ConnectionStatus status) {
        // Replaces the whole status with one connection. In the first check the opponent is
        // therefore not listed at all, which must not set the mark either.
        match.room->status = OstrelRTP::RoomStatus{{{std::move(id), status}}};
        match.world.Run(0.5);
        return mark.IsActive();
    };
    const std::string opponent = std::to_string(MatchOfTest::OpponentId);
    EXPECT_FALSE(isMarked(std::to_string(MatchOfTest::LocalId), ConnectionStatus::Disconnected));
    EXPECT_TRUE(isMarked(opponent, ConnectionStatus::Disconnected));
    EXPECT_TRUE(isMarked(opponent, ConnectionStatus::NotYetConnected));
    EXPECT_FALSE(isMarked(opponent, ConnectionStatus::Connected));
}
