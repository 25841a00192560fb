/*
 * Checks how the prize of a tournament run is shown: how its amount counts up, and how its buttons
 * answer taps that come early or late. The first test needs just a world and one prize stack. The
 * others put wins or losses into the player's state, open the menus on it, and then tap or let
 * simulated time pass.
 */
#include "platform/drawing/TextMesh.h"
#include "platform/sound/Audio.h"
#include "tests/tournaments/TournamentOfTest.h"
#include "tournaments/TournamentPrizeStack.h"

TEST(PrizeStack, CountsInTenStepsAtMost)
{
    World world;
    SceneObject::Instantiate("menu_cameras");
    auto& stack = *SceneObject::Instantiate("prize_so_far").GetComponent<TournamentPrizeStack>();
    TextMesh& amount = *stack.GetObject().Find("amount")->GetComponent<TextMesh>();
    const auto count = [&](int32_t from, int32_t to) {
        stack.SetupPrizeStack(RewardType::Coin, from, Color(), /*prefix=*/"");
        std::string shown;
        amount.OnRefresh.Add(&stack, [&](TextMesh& text) {
            // Leaves out a text that repeats the end of the record, as a refresh may come without
            // a change. It would also drop 5 after 15, but amounts that count up never do that.
            if (!shown.ends_with(text.GetText() + " ")) shown += text.GetText() + " ";
        });
        stack.IncrementText(to, /*delay=*/0.65f);
        world.Run(2);
        amount.OnRefresh.Remove(&stack);
        return shown;
    };
    // At most ten equal steps of whole coins, and then the rest.
    EXPECT_EQ(count(120, 165), "124 128 132 136 140 144 148 152 156 160 165 ");
    // A step is a tenth of the difference, rounded down: 25 / 10 gives 2, ten steps reach 20, and
    // the last one adds the other 5.
    EXPECT_EQ(count(0, 25), "2 4 6 8 10 12 14 16 18 20 25 ");
    // A tenth of 3 would be 0, so the steps are of one coin.
    EXPECT_EQ(count(5, 8), "6 7 8 ");
    EXPECT_EQ(count(10, 10), "");
    EXPECT_EQ(count(10, 4), "4 ");
}

TEST_F(TournamentOfTest, HidesTheBubbleOfAOneTimeRewardHoweverEarlyItIsTapped)
{
    UserMethods::PlayerState().ActiveTournamentTier = "wood";
    UserMethods::PlayerState().TournamentWins = 2; // the next win brings 5 gems once a year
    ReturnFromWonMatch(/*seconds=*/1);
    const int64_t gems = CommerceMethods::AvailableGems();
    ASSERT_TRUE(world.RunUntil([] { return Find(InRun("wick/bubble")).IsActive(); }, 10));
    world.Run(0.07); // the bubble is still appearing
    Tap(InRun("wick/bubble/collect"), ClaimTime);
    EXPECT_EQ(CommerceMethods::AvailableGems(), gems + 5);
    EXPECT_FALSE(Find(InRun("wick/bubble")).IsActive());
}

TEST_F(TournamentOfTest, OpensNothingOverTheNextPageWhenTappedWhileLeaving)
{
    UserMethods::PlayerState().ActiveTournamentTier = "wood";
    SetWins(2);
    const auto leaveAndTap = [&](const char* button) {
        OpenPage(TournamentsPage);
        // After a tenth of a second the page is still leaving, so the next tap can reach its
        // button.
        Tap("menu/tabs/home", 0.1);
        Tap(InRun(button), 2);
        EXPECT_EQ(View(), "home") << "a late tap on " << button << " has opened a view";
    };
    leaveAndTap("head/info");
    UserMethods::PlayerState().TournamentLosses = 3;
    leaveAndTap("claim");
    // The tap that was ignored mustn't have used up the claim.
    OpenPage(TournamentsPage);
    Tap(InRun("claim"), 1);
    EXPECT_EQ(View(), "tournament_reward_popup") << "the prize can't be claimed any more";
}

TEST_F(TournamentOfTest, AnimatesWhatAWinAddsToThePrize)
{
    OpenPage(TournamentsPage);
    Enter("LAKE CUP", WoodTier);
    UserMethods::PlayerState().TournamentWins = 3; // 80 coins, and 40 more with the next one
    ReturnFromWonMatch(/*seconds=*/2);
    const auto countFlyingCoins = [] { return Find(InRun("flying")).GetChildCount(); };
    // Stops at the first frame with flying coins, because the amount must still be the old one
    // then.
    for (int frame = 0; countFlyingCoins() == 0 && frame < 200; ++frame)
        world.Run(0.02);
    EXPECT_EQ(countFlyingCoins(), 15u); // no more than 15 coins fly, whatever the amount
    EXPECT_EQ(Audio::CountPosted("CURRENCY_START_FLYING"), 1);
    EXPECT_EQ(Text(InRun("prize/stacks/prize_so_far/amount")), "80");
    world.Run(1.2);
    EXPECT_EQ(Text(InRun("prize/stacks/prize_so_far/amount")), "120");
    world.Run(3);
    EXPECT_EQ(countFlyingCoins(), 0u);
    EXPECT_EQ(Text(InRun("next/rewards/win/prize_next/amount")), "+40");
}
