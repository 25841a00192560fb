#include "match/flow/GameFlow.h"
#include "match/state/GameState.h"
#include "menus/MenuScroller.h"
#include "tests/tournaments/CupOfTest.h"

TEST_F(CupOfTest, LeadsFromTheFeeToTheChest)
{
    OpenPage(4);
    Screen::Save("cups_list");
    const int64_t coins = CommerceMethods::AvailableCoins();
    Enter("LAKE CUP", 1);
    ASSERT_TRUE(ShowsRun());
    EXPECT_EQ(State().ActiveTournamentTier, "iron");
    EXPECT_EQ(CommerceMethods::AvailableCoins(), coins - 400);
    Screen::Save("cups_run_begins");

    Tap(InRun("play"), 0.2);
    EXPECT_TRUE(ShowsRun()) << "until the cards cover it";
    world.Run(2);
    ASSERT_TRUE(IsChoosing());
    EXPECT_FALSE(ShowsRun());
    Screen::Save("cups_choice");
    Back();
    ASSERT_TRUE(ShowsRun());
    Tap(InRun("play"), 2);
    for (const char* card : {"freeze_time", "mirror", "meteor"})
        TapOn(CardInList(card));
    Tap("menu/selection/lower/go", 1);
    EXPECT_EQ(View(), "pregame_view");
    for (int second = 0; second < 40 && Scenes::GetCurrent() != "Board"; ++second)
        world.Run(1);
    ASSERT_EQ(Scenes::GetCurrent(), "Board");
    EXPECT_EQ(Preferences::Current().Get("tournamentGame", ""), "true");

    world.Run(6);
    GameFlow::Instance()->GetGameState().SendPlayerResignedState();
    world.Run(8);
    Touch::Tap(0, -500);
    for (int second = 0; second < 20 && Scenes::GetCurrent() != "Main"; ++second)
        world.Run(1);
    world.Run(5);
    EXPECT_EQ(MenuScroller::Instance()->GetCurrentPage(), 4);
    EXPECT_EQ(State().TournamentLosses, 1);
    Scenes::Load("Main");
    world.Run(4);
    EXPECT_EQ(MenuScroller::Instance()->GetCurrentPage(), 2) << "that match has been told of";
    OpenPage(4);
    Screen::Save("cups_lost_one");

    ReturnFromMatch(true, 3);
    Screen::Save("cups_win_lands");
    world.Run(6);
    EXPECT_EQ(Text(InRun("shield/lantern/wins")), "1");
    EXPECT_EQ(Text(InRun("prize/stacks/prize_so_far/amount")), "80");
    Screen::Save("cups_won_one");
    ReturnFromMatch(false);
    ReturnFromMatch(false);
    EXPECT_EQ(State().TournamentLosses, 3);
    Screen::Save("cups_three_losses");
    const int64_t before = CommerceMethods::AvailableCoins();
    Tap(InRun("claim"), 2.6);
    EXPECT_EQ(View(), "tournament_reward_popup");
    Screen::Save("cups_chest_opens");
    world.Run(2);
    Screen::Save("cups_prize");
    world.Run(8);
    EXPECT_EQ(View(), "tournaments");
    EXPECT_FALSE(ShowsRun());
    EXPECT_EQ(CommerceMethods::AvailableCoins(), before + 80);
    EXPECT_EQ(State().ActiveTournamentTier, "");
    Screen::Save("cups_list_again");
}

TEST_F(CupOfTest, GoesOnAfterAGlanceAtAnotherPage)
{
    OpenPage(4);
    Enter("LAKE CUP", 0);
    for (const double seconds : {1.5, 3.0, 4.6, 5.3}) { // in the middle of what tells of a win
        ReturnFromMatch(true, seconds);
        OpenPage(2);
        OpenPage(4);
        const std::string wins = std::to_string(State().TournamentWins);
        EXPECT_EQ(Text(InRun("shield/lantern/wins")), wins);
        EXPECT_EQ(Text(InRun("wick/label")), "win " + wins + "/12");
        Collect();
        Tap(InRun("play"), 2);
        EXPECT_TRUE(IsChoosing()) << "after " << seconds << " s";
        Back();
    }
    Screen::Save("cups_after_glances");
}

TEST_F(CupOfTest, EndsWithTwelveWins)
{
    OpenPage(4);
    Enter("LAKE CUP", 0);
    ASSERT_EQ(State().ActiveTournamentTier, "wood") << "the first time is free";
    const int64_t coins = CommerceMethods::AvailableCoins(), gems = CommerceMethods::AvailableGems();
    for (int win = 1; win <= 12; ++win) {
        ReturnFromMatch(true);
        if (win == 3 || win == 5) Screen::Save("cups_once_at_" + std::to_string(win));
        Collect();
        EXPECT_EQ(View(), "tournaments");
        EXPECT_EQ(Text(InRun("shield/lantern/wins")), std::to_string(win));
        if (win == 7) Screen::Save("cups_run");
    }
    EXPECT_EQ(CommerceMethods::AvailableGems(), gems + 5);
    EXPECT_TRUE(CommerceHelper::IsUserOwningProduct("TileBack_Leaf"));
    Screen::Save("cups_twelve_wins");
    Tap(InRun("claim"), 14);
    EXPECT_EQ(CommerceMethods::AvailableCoins(), coins + 800);
    EXPECT_FALSE(ShowsRun());
    Enter("LAKE CUP", 0);
    EXPECT_EQ(CommerceMethods::AvailableCoins(), coins + 700) << "now it costs the fee";
}
