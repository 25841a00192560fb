#include "platform/text/Dates.h"
#include "services/player/TWUserState.h"
#include "tests/support/PhoneOfTest.h"
#include "tests/tournaments/CupOfTest.h"

TEST_F(CupOfTest, MayBeginWhileThePlayerLooksAtTheList)
{
    Preferences::Current().Set("forceLocalTime", 1);
    Time::SetUtcNow(*ReadDate("2026-06-18T23:59:40"));
    OpenPage(4);
    EXPECT_THROW(Enter("FEAST OF SUMMER", 0), std::out_of_range);
    world.Run(30);
    Enter("FEAST OF SUMMER", 0);
    EXPECT_TRUE(ShowsRun());
}

TEST_F(CupOfTest, MayEndWhileThePlayerIsInIt)
{
    Preferences::Current().Set("forceLocalTime", 1);
    Time::SetUtcNow(*ReadDate("2026-07-10T12:00:00"));
    OpenPage(4);
    Enter("FEAST OF SUMMER", 0);
    Time::SetUtcNow(*ReadDate("2026-07-16T23:59:20"));
    Win(2);
    UserMethods::UpdatePlayerState();
    PhoneOfTest::HaveAName();
    Scenes::Load("Main");
    world.Run(3);
    OpenPage(4);
    ASSERT_TRUE(ShowsRun());
    EXPECT_EQ(Text(InRun("head/time/left")), "Ends in 36 s");
    Screen::Save("cups_last_seconds");
    world.Run(40);
    EXPECT_EQ(Text(InRun("head/time/left")), "It's over");
    const int64_t coins = CommerceMethods::AvailableCoins();
    Tap(InRun("claim"), 12);
    EXPECT_EQ(View(), "tournaments");
    EXPECT_EQ(CommerceMethods::AvailableCoins(), coins + 125);
    EXPECT_FALSE(ShowsRun());
}

TEST_F(CupOfTest, BringsCardsThatTheBackendDraws)
{
    OpenPage(4);
    Enter("LAKE CUP", 1);
    Win(12);
    Scenes::Load("Main");
    world.Run(3);
    const int64_t userId = UserMethods::Player()->userId;
    const auto countCards = [userId] {
        int64_t cards = 0;
        for (const auto& item : LocalPeers::Current().GetBackend()->GetPlayers().GetBooks().GetInventory(userId))
            cards += item.name.starts_with("b_") ? item.count : 0;
        return cards;
    };
    const int64_t cards = countCards(), coins = CommerceMethods::AvailableCoins();
    Tap(InRun("claim"), 5);
    Screen::Save("cups_prize_with_card");
    world.Run(9);
    EXPECT_EQ(View(), "tournaments");
    EXPECT_EQ(countCards(), cards + 1);
    EXPECT_EQ(CommerceMethods::AvailableCoins(), coins + 3200);
}

TEST_F(CupOfTest, GoesOnFromAnEarlierVersionOfTheGame)
{
    const TournamentData old{.m_boosterUseStates = {{"mirror", true, 1}, {"spark", false, 0}},
                             .m_losses = 1,
                             .m_wins = 3,
                             .isTournamentActive = true};
    TournamentMethods::SaveTournamentData(std::make_shared<TournamentData>(old));
    Scenes::Load("Main");
    world.Run(3);
    OpenPage(4);
    EXPECT_EQ(Text(InRun("shield/lantern/wins")), "3");
    EXPECT_EQ(State().TournamentBoosterUsages, Hand{"mirror"});
    EXPECT_FALSE(TournamentMethods::GetCachedTournament());
}

TEST_F(CupOfTest, IsLeftAloneWhenItsTierIsGone)
{
    UserMethods::PlayerState().ActiveTournamentTier = "gone";
    OpenPage(4);
    EXPECT_FALSE(ShowsRun());
    Enter("LAKE CUP", 0);
    EXPECT_EQ(State().ActiveTournamentTier, "wood");
}

TEST_F(CupOfTest, TakesNoFeeThatItsButtonDoesntTell)
{
    OpenPage(4);
    UserMethods::PlayerState().SetTournamentHighestWins(
        {{0, TournamentHelper::GetRecordId(
                 TournamentMethods::GetAllTournaments()[1]->tournamentTiers[0])}}); // entered on another device
    const int64_t coins = CommerceMethods::AvailableCoins();
    Enter("LAKE CUP", 0);
    EXPECT_EQ(State().ActiveTournamentTier, "") << "it was free of charge, and isn't any more";
    EXPECT_EQ(CommerceMethods::AvailableCoins(), coins);
    Enter("LAKE CUP", 0);
    EXPECT_EQ(State().ActiveTournamentTier, "wood");
    EXPECT_EQ(CommerceMethods::AvailableCoins(), coins - 100);
}

TEST_F(CupOfTest, OpensAllTiersWhenTheRunHasEndedOnAnotherDevice)
{
    OpenPage(4);
    Enter("LAKE CUP", 0);
    Tap(InRun("head/back"));
    OpenPage(2);
    UserMethods::PlayerState().ActiveTournamentTier = "";
    OpenPage(4);
    Enter("LAKE CUP", 1);
    EXPECT_EQ(State().ActiveTournamentTier, "iron");
}

TEST_F(CupOfTest, AsksForOneAtATimeAndForItsFee)
{
    OpenPage(4);
    CommerceMethods::LocalPredictCoinChange(-CommerceMethods::AvailableCoins());
    Enter("LAKE CUP", 1);
    EXPECT_EQ(View(), "out_of_currency_popup");
    Back();
    EXPECT_EQ(State().ActiveTournamentTier, "");
    Enter("LAKE CUP", 0);
    Tap(InRun("head/back"));
    EXPECT_FALSE(ShowsRun());
    Screen::Save("cups_list_in_run");
    Enter("LAKE CUP", 1);
    EXPECT_EQ(State().ActiveTournamentTier, "wood");
    EXPECT_FALSE(ShowsRun());
    Enter("LAKE CUP", 0);
    EXPECT_TRUE(ShowsRun());

    // A refused claim ends as well.
    UserMethods::PlayerState().ActiveTournamentTier = "iron";
    UserMethods::PlayerState().TournamentWins = 12;
    Scenes::Load("Main");
    world.Run(3);
    Collect();
    const auto network = std::make_shared<NetworkOfTest>();
    network->isBroken = true;
    Methods::QueueExecutor()->Executor = network;
    Tap(InRun("claim"), 4);
    EXPECT_EQ(View(), "tournament_reward_popup");
    world.Run(20);
    Screen::Save("cups_claim_failed");
    EXPECT_EQ(View(), "alert");
    Back();
    EXPECT_EQ(View(), "tournaments");
}
