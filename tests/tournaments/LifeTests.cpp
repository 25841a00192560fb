/*
 * Takes tournament runs through their unusual moments: a start or an end while the page is open,
 * data stored in an older form, an unknown tier, fees, changes made on another device, and a
 * backend that doesn't answer. The tests mostly write the player's state directly, load "Main" or
 * open the page so that the menus take it up, and then act by touch. They check what is shown as
 * well as the stored state and the coins.
 */
#include "services/player/TWUserState.h"
#include "tests/support/PhoneOfTest.h"
#include "tests/tournaments/TournamentOfTest.h"

TEST_F(TournamentOfTest, CanStartWhileTheListIsShown)
{
    SetDate("2026-06-18T23:59:40");
    OpenPage(TournamentsPage);
    // Without a button to enter, looking one up by its index throws.
    EXPECT_THROW(Enter("FEAST OF SUMMER"), std::out_of_range) << "a tournament can be entered before it starts";
    // From 23:59:40, this leads to at least ten seconds past midnight. The page isn't opened
    // again, so the list has to add the button by itself.
    world.Run(30); // past midnight
    Enter("FEAST OF SUMMER");
    EXPECT_TRUE(ShowsRun());
}

TEST_F(TournamentOfTest, CanEndWhileTheRunIsShown)
{
    SetDate("2026-07-10T12:00:00");
    OpenPage(TournamentsPage);
    Enter("FEAST OF SUMMER");
    // Midnight is 40 seconds away. The three seconds below and the opening of the page leave the
    // 36 that are expected.
    SetDate("2026-07-16T23:59:20");
    SetWins(2);
    UserMethods::UpdatePlayerState();
    PhoneOfTest::SetPlayerName();
    Scenes::Load("Main");
    world.Run(3);
    OpenPage(TournamentsPage);
    ASSERT_TRUE(ShowsRun());
    EXPECT_EQ(Text(InRun("head/time/left")), "Ends in 36 s");
    Screen::Save("tournament_last_seconds");
    // Longer than the 36 seconds left, so the end passes while the run is on the screen.
    world.Run(40);
    EXPECT_EQ(Text(InRun("head/time/left")), "It's over");
    // Read only now, so that the difference is the prize alone.
    const int64_t coins = CommerceMethods::AvailableCoins();
    Claim();
    EXPECT_EQ(View(), "tournaments");
    EXPECT_EQ(CommerceMethods::AvailableCoins(), coins + 125) << "the prize for two wins wasn't paid";
    EXPECT_FALSE(ShowsRun());
}

TEST_F(TournamentOfTest, GivesRandomCards)
{
    OpenPage(TournamentsPage);
    Enter("LAKE CUP", IronTier);
    SetWins(12); // the prize is 3,200 coins and a random card
    Scenes::Load("Main");
    world.Run(3);
    const int64_t userId = UserMethods::Player()->userId;
    const auto countCards = [userId] {
        int64_t cards = 0;
        // Which card comes is random, so all cards are added up. Counting copies instead of kinds
        // also notices a card that the player already had.
        for (const auto& item : LocalPeers::Current().GetBackend()->GetPlayers().GetBooks().GetInventory(userId))
            cards += item.name.starts_with("b_") ? item.count : 0;
        return cards;
    };
    const int64_t cards = countCards(), coins = CommerceMethods::AvailableCoins();
    Tap(InRun("claim"), 5);
    Screen::Save("tournament_prize_with_card");
    // Nothing is tapped in this time: the popup with the prize has to close by itself.
    world.Run(9);
    EXPECT_EQ(View(), "tournaments");
    EXPECT_EQ(countCards(), cards + 1);
    EXPECT_EQ(CommerceMethods::AvailableCoins(), coins + 3200);
}

TEST_F(TournamentOfTest, ContinuesARunOfAnEarlierVersion)
{
    // In this run, the card "mirror" was played once, and "spark" not yet.
    const TournamentData old{.m_boosterUseStates = {{"mirror", true, 1}, {"spark", false, 0}},
                             .m_losses = 1,
                             .m_wins = 3,
                             .isTournamentActive = true};
    // Stored before "Main" is loaded, as the run is expected in its new form after that.
    TournamentMethods::SaveTournamentData(std::make_shared<TournamentData>(old));
    Scenes::Load("Main");
    world.Run(3);
    OpenPage(TournamentsPage);
    EXPECT_EQ(Text(InRun("shield/lantern/wins")), "3");
    // Only the card marked as used is carried over, so "spark" must not appear here.
    EXPECT_EQ(State().TournamentBoosterUsages, Hand{"mirror"});
    EXPECT_FALSE(TournamentMethods::GetCachedTournament()) << "the run is still stored in the old way, too";
}

TEST_F(TournamentOfTest, IgnoresARunWhoseTierIsNoLongerConfigured)
{
    UserMethods::PlayerState().ActiveTournamentTier = "unknown";
    OpenPage(TournamentsPage);
    EXPECT_FALSE(ShowsRun());
    // The unknown tier must not count as a running tournament either, or it would block this
    // entry.
    Enter("LAKE CUP", WoodTier);
    EXPECT_EQ(State().ActiveTournamentTier, "wood");
}

TEST_F(TournamentOfTest, TakesNoFeeThatTheButtonDidntShow)
{
    OpenPage(TournamentsPage);
    // On another device, the player has used up the free entry to the tier "wood" of the "LAKE CUP": there is a record,
    // though without wins.
    const TournamentTier tier = TournamentMethods::GetAllTournaments()[1]->tournamentTiers[0];
    // Written after the page has opened, so the button still offers the free entry.
    UserMethods::PlayerState().SetTournamentHighestWins({{0, TournamentHelper::GetRecordId(tier)}});
    const int64_t coins = CommerceMethods::AvailableCoins();
    Enter("LAKE CUP", WoodTier);
    EXPECT_EQ(State().ActiveTournamentTier, "") << "entered for a fee, though the button still said that it is free";
    EXPECT_EQ(CommerceMethods::AvailableCoins(), coins);
    // The same tap now enters and costs 100 coins, as the first one was refused without taking
    // any.
    Enter("LAKE CUP", WoodTier);
    EXPECT_EQ(State().ActiveTournamentTier, "wood");
    EXPECT_EQ(CommerceMethods::AvailableCoins(), coins - 100);
}

TEST_F(TournamentOfTest, CanBeEnteredAfterTheRunHasEndedOnAnotherDevice)
{
    OpenPage(TournamentsPage);
    Enter("LAKE CUP", WoodTier);
    Tap(InRun("head/back"));
    OpenPage(HomePage);
    // Changed while another page is open, so the tournaments page has to notice it when it opens
    // again, instead of showing the run it had before.
    UserMethods::PlayerState().ActiveTournamentTier = "";
    OpenPage(TournamentsPage);
    Enter("LAKE CUP", IronTier);
    EXPECT_EQ(State().ActiveTournamentTier, "iron");
}

TEST_F(TournamentOfTest, AllowsOnlyOneRunAtATimeAndAsksForItsFee)
{
    OpenPage(TournamentsPage);
    // Leaves the device with no coins: the tier "iron" can't be paid, while the first entry to
    // "wood" is free and still works below.
    CommerceMethods::LocalPredictCoinChange(-CommerceMethods::AvailableCoins());
    Enter("LAKE CUP", IronTier);
    EXPECT_EQ(View(), "out_of_currency_popup");
    Back();
    EXPECT_EQ(State().ActiveTournamentTier, "");
    Enter("LAKE CUP", WoodTier);
    Tap(InRun("head/back"));
    EXPECT_FALSE(ShowsRun());
    Screen::Save("tournament_list_in_run");
    // The run in "wood" goes on though its page is closed, so this tap must have no effect.
    Enter("LAKE CUP", IronTier);
    EXPECT_EQ(State().ActiveTournamentTier, "wood") << "a second run has replaced the first one";
    EXPECT_FALSE(ShowsRun());
    // Leads back to the running tournament instead of entering it anew.
    Enter("LAKE CUP", WoodTier);
    EXPECT_TRUE(ShowsRun());
}

TEST_F(TournamentOfTest, ClosesThePrizeIfTheBackendDoesntAnswer)
{
    UserMethods::PlayerState().ActiveTournamentTier = "iron";
    // Twelve wins end the run, so its prize can be claimed without three losses.
    UserMethods::PlayerState().TournamentWins = 12;
    Scenes::Load("Main");
    world.Run(3);
    // The claim button would otherwise take the one-time reward first, and the prize of the run
    // would not be requested.
    CollectOneTimeReward();
    const auto network = std::make_shared<NetworkOfTest>();
    network->isBroken = true;
    Methods::QueueExecutor()->Executor = network;
    Tap(InRun("claim"), 4);
    // The popup opens before there is an answer. Only later does the alert take its place.
    EXPECT_EQ(View(), "tournament_reward_popup");
    world.Run(20);
    Screen::Save("tournament_claim_failed");
    EXPECT_EQ(View(), "alert");
    Back();
    EXPECT_EQ(View(), "tournaments");
}
