/*
 * Takes tournament runs through the menus, from the entry to the claimed prize, and compares the
 * balance, the texts and the current page with the player's state. The first test starts a real
 * match and resigns it. All other results are set in the backend, after which the menus load again
 * as they do after a match. Each test is one long sequence, in which a step relies on the wins,
 * losses and coins that the steps before it have left.
 */
#include "match/flow/GameFlow.h"
#include "match/state/GameState.h"
#include "menus/MenuScroller.h"
#include "tests/tournaments/TournamentOfTest.h"

TEST_F(TournamentOfTest, CanBePlayedFromTheFeeToThePrize)
{
    OpenPage(TournamentsPage);
    Screen::Save("tournament_list");
    const int64_t coins = CommerceMethods::AvailableCoins();
    Enter("LAKE CUP", IronTier);
    ASSERT_TRUE(ShowsRun());
    EXPECT_EQ(State().ActiveTournamentTier, "iron");
    EXPECT_EQ(CommerceMethods::AvailableCoins(), coins - 400);
    Screen::Save("tournament_run_begins");

    // So short a wait catches the moment when the choice of cards is still on its way in.
    Tap(InRun("play"), 0.2);
    EXPECT_TRUE(ShowsRun()) << "the run is hidden before the choice of cards covers it";
    world.Run(2);
    ASSERT_TRUE(IsChoosing());
    EXPECT_FALSE(ShowsRun());
    Screen::Save("tournament_choice");
    Back();
    ASSERT_TRUE(ShowsRun());
    Tap(InRun("play"), 2);
    for (const char* card : {"freeze_time", "mirror", "meteor"})
        TapOn(CardInList(card));
    Tap("menu/selection/lower/go", 1);
    EXPECT_EQ(View(), "pregame_view");
    // Loading has no fixed length, so this waits in steps of a second, for 40 at most, and the
    // assertion below reports a match that never came.
    for (int second = 0; second < 40 && Scenes::GetCurrent() != "Board"; ++second)
        world.Run(1);
    ASSERT_EQ(Scenes::GetCurrent(), "Board");
    EXPECT_EQ(Preferences::Current().Get("tournamentGame", ""), "true")
        << "the match won't count as lost if the game is closed now";

    world.Run(6); // until the match has begun
    // Resigning is a quick way to a real loss, which is counted below as the first of the run.
    GameFlow::Instance()->GetGameState().SendPlayerResignedState();
    world.Run(8);
    Touch::Tap(0, -500); // closes the result
    for (int second = 0; second < 20 && Scenes::GetCurrent() != "Main"; ++second)
        world.Run(1);
    world.Run(5);
    EXPECT_EQ(MenuScroller::Instance()->GetCurrentPage(), TournamentsPage);
    EXPECT_EQ(State().TournamentLosses, 1);
    Scenes::Load("Main");
    world.Run(4);
    EXPECT_EQ(MenuScroller::Instance()->GetCurrentPage(), HomePage)
        << "the menus begin with the result of the match a second time";
    OpenPage(TournamentsPage);
    Screen::Save("tournament_lost_one");

    // These 3 seconds and the 6 below add up to the 9 that a result is given by default.
    ReturnFromWonMatch(/*seconds=*/3); // the win is still being animated
    Screen::Save("tournament_win_lands");
    world.Run(6);
    EXPECT_EQ(Text(InRun("shield/lantern/wins")), "1");
    EXPECT_EQ(Text(InRun("prize/stacks/prize_so_far/amount")), "80");
    Screen::Save("tournament_won_one");
    // With the resigned match, these two make three losses, which end the run and let the prize be
    // claimed.
    ReturnFromLostMatch();
    ReturnFromLostMatch();
    EXPECT_EQ(State().TournamentLosses, 3);
    Screen::Save("tournament_three_losses");
    const int64_t before = CommerceMethods::AvailableCoins();
    // The waits of 2.6, 2 and 8 seconds together exceed `ClaimTime`, so the popup has closed by
    // itself when the list is checked.
    Tap(InRun("claim"), 2.6);
    EXPECT_EQ(View(), "tournament_reward_popup");
    Screen::Save("tournament_chest_opens");
    world.Run(2);
    Screen::Save("tournament_prize");
    world.Run(8);
    EXPECT_EQ(View(), "tournaments");
    EXPECT_FALSE(ShowsRun());
    EXPECT_EQ(CommerceMethods::AvailableCoins(), before + 80);
    EXPECT_EQ(State().ActiveTournamentTier, "");
    Screen::Save("tournament_list_again");
}

TEST_F(TournamentOfTest, CanBePlayedOnAfterLeavingDuringTheAnimationOfAWin)
{
    OpenPage(TournamentsPage);
    Enter("LAKE CUP", WoodTier);
    // The rounds share one run, so they bring the first to the fourth win. The third one also
    // brings the gems, whose bubble is collected before playing on.
    for (const double seconds : {1.5, 3.0, 4.6, 5.3}) { // each during another part of the animation
        ReturnFromWonMatch(seconds);
        OpenPage(HomePage);
        OpenPage(TournamentsPage);
        // The expected number comes from the state, since the win counts even if its animation was
        // cut short.
        const std::string wins = std::to_string(State().TournamentWins);
        EXPECT_EQ(Text(InRun("shield/lantern/wins")), wins);
        EXPECT_EQ(Text(InRun("wick/label")), "win " + wins + "/12");
        CollectOneTimeReward();
        Tap(InRun("play"), 2);
        EXPECT_TRUE(IsChoosing()) << "no cards can be chosen after leaving at " << seconds << " s";
        Back();
    }
    Screen::Save("tournament_after_leaving");
}

TEST_F(TournamentOfTest, EndsWithTwelveWins)
{
    OpenPage(TournamentsPage);
    Enter("LAKE CUP", WoodTier);
    ASSERT_EQ(State().ActiveTournamentTier, "wood") << "the first entry of the year isn't free";
    // Read after the free entry, so the differences below contain just the rewards and the later
    // fee.
    const int64_t coins = CommerceMethods::AvailableCoins(), gems = CommerceMethods::AvailableGems();
    for (int win = 1; win <= 12; ++win) {
        ReturnFromWonMatch();
        if (win == 3 || win == 5) Screen::Save("tournament_once_at_" + std::to_string(win));
        CollectOneTimeReward();
        EXPECT_EQ(View(), "tournaments");
        EXPECT_EQ(Text(InRun("shield/lantern/wins")), std::to_string(win));
        if (win == 7) Screen::Save("tournament_run");
    }
    // Twelve wins pass the third one once, so the 5 gems are paid once.
    EXPECT_EQ(CommerceMethods::AvailableGems(), gems + 5);
    EXPECT_TRUE(CommerceHelper::IsUserOwningProduct("TileBack_Leaf"));
    Screen::Save("tournament_twelve_wins");
    Tap(InRun("claim"), 14);
    EXPECT_EQ(CommerceMethods::AvailableCoins(), coins + 800);
    EXPECT_FALSE(ShowsRun());
    Enter("LAKE CUP", WoodTier);
    // The prize of 800 less a fee of 100 leaves 700 more than at the start.
    EXPECT_EQ(CommerceMethods::AvailableCoins(), coins + 700) << "the second entry doesn't cost the fee";
}
