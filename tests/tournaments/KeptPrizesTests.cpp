#include "platform/text/Dates.h"
#include "services/player/TWUserState.h"
#include "tests/support/NetworkOfTest.h"
#include "tests/support/PhoneOfTest.h"
#include "tests/tournaments/TournamentOfTest.h"

namespace {

struct Phone : PhoneOfTest {
    using PhoneOfTest::PhoneOfTest;

    int64_t CountCoins() const { return GetBalance(Coins); }

    struct Run {
        std::string tier;
        int32_t wins = 0;
        int32_t losses = 0;
    };
    void OpenMenusInRun(const Run& run)
    {
        TWUserState& state = UserMethods::PlayerState();
        state.TutorialPlayed = true;
        state.ActiveTournamentTier = run.tier;
        SetTournamentWins(*backend, run.wins);
        state.TournamentLosses = run.losses;
        UserMethods::UpdatePlayerState();
        SetPlayerName();
        OpenMenus();
    }
    // Opens the list of tournaments for a player of level 12 with 1,000 coins.
    void OpenTournaments()
    {
        UserMethods::PlayerState().TutorialPlayed = true;
        UserMethods::UpdatePlayerState();
        const TWPublicUserState state{.userExperience = GameConfigMethods::GetLevelConfigForLevel(12).minXp};
        backend->GetPlayers().WriteDocument(PlayerId(), Players::PublicReadDocument, WriteJson(state));
        GetBooks().Book(PlayerId(), Coins, 1000, "test", Time::UtcNow());
        SetPlayerName();
        world->Run(1);
        Start();
        TabBar::Instance()->ChangeTab(TournamentOfTest::TournamentsPage);
        world->Run(2);
    }
    void Enter(std::string_view tournament, size_t tier = 0)
    {
        TapOn(*TournamentOfTest::EnterButtons(tournament).at(tier), 2);
    }
    // Claims the prize of the run.
    void Claim() { Tap(TournamentOfTest::InRun("claim"), TournamentOfTest::ClaimTime); }
};

} // namespace

TEST(TournamentLife, AnInterruptedMatchCountsAsLost)
{
    Phone phone;
    phone.OpenMenusInRun({.tier = "wood", .wins = 2});
    TournamentMethods::m_previousTournamentGameWasWon = true; // the match before the interrupted one
    Preferences::Current().Set("tournamentGame", "true");     // as stored when a match begins
    Preferences::Current().Save();
    phone.world->Run(1);
    phone.Start(); // closes the game and starts it again
    EXPECT_EQ(UserMethods::PlayerState().TournamentWins, 2);
    EXPECT_EQ(UserMethods::PlayerState().TournamentLosses, 1);
    phone.Start();
    EXPECT_EQ(UserMethods::PlayerState().TournamentLosses, 1) << "the match was counted twice";
}

TEST(TournamentLife, AMatchOfAClaimedRunDoesntCountForTheNextRun)
{
    Phone phone;
    Preferences::Current().Set("tournamentGame", "won"); // as stored when a match is won
    Preferences::Current().Save();
    phone.OpenMenusInRun({.tier = ""}); // the run was claimed on another device
    phone.OpenMenusInRun({.tier = "wood"});
    EXPECT_EQ(UserMethods::PlayerState().TournamentWins, 0) << "the won match counts for the next run";
}

TEST(TournamentLife, AClaimIsPaidThoughTheGameIsClosed)
{
    Phone phone;
    phone.OpenMenusInRun({.tier = "wood", .wins = 4, .losses = 3});
    ASSERT_EQ(MenuOfTest::View(), "tournaments") << "the menus don't begin where there is a prize to claim";
    const int64_t coins = phone.CountCoins();
    phone.Tap(TournamentOfTest::InRun("claim"), 1);
    EXPECT_EQ(MenuOfTest::View(), "tournament_reward_popup");
    phone.Start(); // closes the game while it shows the prize
    EXPECT_EQ(MenuOfTest::View(), "home");
    EXPECT_EQ(phone.CountCoins(), coins + 120) << "the prize for four wins wasn't paid";
    EXPECT_EQ(UserMethods::PlayerState().ActiveTournamentTier, "");
}

// Claims a run after New Year, when the tournament's dates are already those of the next year, on a leap day, and after
// the clock has been put back by a year.
TEST(TournamentLife, ARunIsPaidOnWhateverDateItIsClaimed)
{
    struct Case {
        const char* enteredAt;
        const char* claimedAt;
        const char* tournament;
        int32_t wins;
        int64_t coins;
        const char* tileBack;
        const char* record; // of the year, as the player's document keeps it
    };
    const Case cases[] = {
        {"2026-12-20T12:00:00", "2027-01-02T12:00:00", "FEAST OF WINTER", 7, 650, "TileBack_Snow", "winter_2026,7"},
        {"2028-02-28T23:00:00", "2028-02-29T12:00:00", "LAKE CUP", 5, 160, "TileBack_Leaf", "wood_2028,5"},
        {"2027-06-20T12:00:00", "2026-06-20T12:00:00", "FEAST OF SUMMER", 7, 650, "TileBack_Sun", "summer_2026,7"},
    };
    for (const Case& given : cases) {
        SCOPED_TRACE(given.claimedAt);
        Phone phone(given.enteredAt);
        phone.OpenTournaments();
        phone.Enter(given.tournament);
        ASSERT_TRUE(TournamentOfTest::ShowsRun());
        SetTournamentWins(*phone.backend, given.wins);
        UserMethods::PlayerState().TournamentLosses = 1;
        UserMethods::UpdatePlayerState();
        phone.world->Run(1);
        const int64_t coins = phone.CountCoins();

        phone.Start(given.claimedAt);
        if (MenuOfTest::View() != "tournaments") TabBar::Instance()->ChangeTab(TournamentOfTest::TournamentsPage);
        phone.world->Run(2);
        phone.Tap(TournamentOfTest::InRun("wick/bubble/collect"), TournamentOfTest::ClaimTime); // the one-time reward
        EXPECT_EQ(phone.GetBooks().CountOwned(phone.PlayerId(), given.tileBack), 1);
        UserMethods::PlayerState().TournamentLosses = 3; // ends the run
        phone.OpenMenus();
        phone.Claim();
        phone.Start();
        EXPECT_EQ(phone.CountCoins(), coins + given.coins);
        EXPECT_EQ(UserMethods::PlayerState().ActiveTournamentTier, "");
        EXPECT_EQ(UserMethods::PlayerState().TournamentHighestWins, TWUserState::List{given.record});
    }
}

TEST(TournamentLife, ARunOfLastYearIsOver)
{
    Phone phone("2026-12-20T12:00:00");
    phone.OpenTournaments();
    phone.Enter("FEAST OF WINTER");
    SetTournamentWins(*phone.backend, 4);
    UserMethods::UpdatePlayerState();
    phone.world->Run(1);
    phone.Start("2027-01-02T12:00:00");
    ASSERT_EQ(MenuOfTest::View(), "tournaments") << "the menus don't begin where there is a prize to claim";
    EXPECT_EQ(MenuOfTest::Text(TournamentOfTest::InRun("head/time/left")), "It's over");
    Screen::Save("tournament_last_years");
    phone.Tap(TournamentOfTest::InRun("head/back"), 1);
    EXPECT_TRUE(TournamentOfTest::ShowsRun()) << "a run that is over can be left without claiming its prize";
}

// A run in the tier "school" ends with the third win, which also brings a card as a one-time reward.
TEST(TournamentLife, TheClaimButtonClaimsTheOneTimeRewardFirst)
{
    Phone phone;
    phone.OpenMenusInRun({.tier = "school", .wins = 3});
    ASSERT_EQ(MenuOfTest::View(), "tournaments");
    phone.world->Run(1);
    Screen::Save("tournament_school_card");
    const int64_t coins = phone.CountCoins(), cards = phone.CountCards();
    phone.Claim();
    EXPECT_EQ(phone.CountCards(), cards + 1);
    EXPECT_EQ(phone.CountCoins(), coins);
    Screen::Save("tournament_school_prize");
    phone.Claim();
    EXPECT_EQ(phone.CountCoins(), coins + 80);
    EXPECT_FALSE(TournamentOfTest::ShowsRun());
    phone.Start();
    EXPECT_EQ(phone.CountCards(), cards + 1);
    EXPECT_EQ(phone.CountCoins(), coins + 80);
}

TEST_F(TournamentOfTest, GivesTheWholePrizeHoweverEarlyItIsClaimed)
{
    Books& books = LocalPeers::Current().GetBackend()->GetPlayers().GetBooks();
    const int64_t player = UserMethods::Player()->userId;
    for (const double seconds : {0.3, 1.5, 4.0, 6.5, 9.0}) { // each during another part of the animation
        SCOPED_TRACE(seconds);
        UserMethods::PlayerState().ActiveTournamentTier = "wood";
        UserMethods::PlayerState().TournamentHighestWins.clear();
        UserMethods::PlayerState().TournamentLosses = 0;
        books.DeleteLatestClaim(player, "record 2026"); // otherwise the one-time reward is given only once
        // The backend pays one prize for each entry.
        books.Claim(player, "entry TournamentEntry_wood", std::to_string(seconds), /*now=*/0);
        UserMethods::PlayerState().TournamentWins = 2;
        ReturnFromWonMatch(/*seconds=*/0); // the third win, which also brings 5 gems
        UserMethods::PlayerState().TournamentLosses = 3;
        const int64_t coins = books.GetBalance(player, Coins), gems = books.GetBalance(player, Gems);
        world.Run(seconds);
        // The first tap that has an effect claims the one-time reward, the next one the prize of the run.
        for (int tap = 0; tap < 4 && ShowsRun(); ++tap)
            Claim();
        EXPECT_EQ(books.GetBalance(player, Coins), coins + 80);
        EXPECT_EQ(books.GetBalance(player, Gems), gems + 5);
    }
}

TEST_F(TournamentOfTest, EndsTheRunIfTheFeeCantBePaid)
{
    const auto network = std::make_shared<NetworkOfTest>();
    Methods::QueueExecutor()->Executor = network;
    Books& books = LocalPeers::Current().GetBackend()->GetPlayers().GetBooks();
    const int64_t player = UserMethods::Player()->userId;
    const int64_t spent = books.GetBalance(player, Coins) - 50;
    books.Book(player, Coins, -spent, "test", /*now=*/0); // on another device: this one still shows the money
    Find("popup_queue").SetActive(true);                  // opens the popup that says why the run has ended
    OpenPage(TournamentsPage);
    for (const bool choosesCards : {false, true}) { // while the refusal arrives
        // The device shows 1,000 coins, though the player has only 50.
        CommerceMethods::LocalPredictCoinChange(1000 - CommerceMethods::AvailableCoins());
        network->delay = 3;
        Enter("LAKE CUP", IronTier);
        EXPECT_TRUE(ShowsRun()) << "the run doesn't begin before the backend has answered";
        if (choosesCards) Tap(InRun("play"), 1);
        EXPECT_EQ(IsChoosing(), choosesCards);
        network->delay = 0;
        world.Run(6);
        EXPECT_EQ(View(), "out_of_currency_popup");
        EXPECT_EQ(State().ActiveTournamentTier, "");
        EXPECT_EQ(CommerceMethods::AvailableCoins(), 50);
        Screen::Save("tournament_fee_refused");
        Back();
        EXPECT_FALSE(ShowsRun() || IsChoosing());
    }

    books.Book(player, Coins, spent, "test", /*now=*/0);
    CommerceMethods::UpdateAvailableCoins();
    world.Run(1);
    std::string& address = Methods::QueueExecutor()->ApiUrl;
    const std::string right = std::exchange(address, address + "nowhere/"); // every request is refused
    Enter("LAKE CUP", IronTier);
    world.Run(2);
    address = right;
    EXPECT_TRUE(ShowsRun()) << "an error other than too little money has ended the run";
    EXPECT_EQ(CommerceMethods::AvailableCoins(), spent + 50) << "the refused fee wasn't returned";
}

// The device shows more money than the player has, and the game is closed before the backend refuses the fee.
TEST(TournamentLife, ARunWhoseFeeIsRefusedEndsAtTheNextStart)
{
    Phone phone;
    phone.OpenTournaments();
    phone.GetBooks().Book(Phone::PlayerId(), Coins, -700, "test", /*now=*/0); // on another device
    const auto network = std::make_shared<NetworkOfTest>();
    network->isBroken = true;
    Methods::QueueExecutor()->Executor = network;
    phone.Enter("LAKE CUP", TournamentOfTest::IronTier); // costs 400 coins; the player has only 300
    ASSERT_TRUE(TournamentOfTest::ShowsRun());
    phone.Start();
    EXPECT_EQ(UserMethods::PlayerState().ActiveTournamentTier, "");
    EXPECT_EQ(MenuOfTest::View(), "out_of_currency_popup");
    Screen::Save("tournament_fee_refused_later");
    Touch::PressBack();
    phone.world->Run(2);
    EXPECT_EQ(MenuOfTest::View(), "home");
    EXPECT_EQ(CommerceMethods::AvailableCoins(), 300);
}

TEST_F(TournamentOfTest, ShowsTheRunAgainIfItsPrizeIsRefusedLate)
{
    const auto network = std::make_shared<NetworkOfTest>();
    Methods::QueueExecutor()->Executor = network;
    UserMethods::PlayerState().ActiveTournamentTier = "wood";
    UserMethods::PlayerState().TournamentLosses = 3;
    SetWins(4);
    Scenes::Load("Main");
    world.Run(4);
    std::string& address = Methods::QueueExecutor()->ApiUrl;
    const std::string right = std::exchange(address, address + "nowhere/"); // every request is refused
    network->delay = 30; // the refusal arrives after the prize has been shown
    Tap(InRun("claim"), 20);
    ASSERT_EQ(View(), "tournaments");
    EXPECT_FALSE(ShowsRun()) << "the run is still shown after its prize";
    world.RunUntil(&TournamentHelper::IsTournamentActive, 200); // until the refusal has brought the run back
    address = right;
    world.Run(1);
    ASSERT_TRUE(ShowsRun());
    EXPECT_EQ(Text(InRun("shield/lantern/wins")), "4");
    network->delay = 0;
    Claim();
    EXPECT_EQ(State().ActiveTournamentTier, "");
}

TEST_F(TournamentOfTest, OffersAPrizeAgainThatTheBackendRefused)
{
    UserMethods::PlayerState().ActiveTournamentTier = "wood";
    UserMethods::PlayerState().TournamentLosses = 3;
    SetWins(4);
    Scenes::Load("Main");
    world.Run(4);
    const int64_t coins = CommerceMethods::AvailableCoins();
    std::string& address = Methods::QueueExecutor()->ApiUrl;
    const std::string right = std::exchange(address, address + "nowhere/"); // every request is refused
    CollectOneTimeReward();
    Tap(InRun("claim"), 8);
    address = right;
    EXPECT_EQ(View(), "alert");
    EXPECT_EQ(CommerceMethods::AvailableCoins(), coins);
    Back();
    ASSERT_TRUE(ShowsRun());
    Claim();
    EXPECT_EQ(CommerceMethods::AvailableCoins(), coins + 120);
    EXPECT_FALSE(ShowsRun());
}

// While the backend may still refuse a one-time reward, the run has to stay: only there can the reward be offered
// again.
TEST_F(TournamentOfTest, KeepsThePrizeWhileAOneTimeRewardIsPending)
{
    const auto network = std::make_shared<NetworkOfTest>();
    Methods::QueueExecutor()->Executor = network;
    UserMethods::PlayerState().ActiveTournamentTier = "school";
    SetWins(3);
    Scenes::Load("Main");
    world.Run(4);
    network->delay = 60;
    Tap(InRun("claim"), 20);        // claims the one-time reward, but gets no answer
    while (View() != "tournaments") // closes what the claim has opened
        Back();
    Tap(InRun("claim"), 2); // tries to claim the prize of the run
    EXPECT_EQ(View(), "alert") << "nothing says that the prize can't be claimed yet";
    Screen::Save("tournament_prize_waits");
    Back();
    EXPECT_EQ(View(), "tournaments");
    EXPECT_EQ(State().ActiveTournamentTier, "school");
    network->delay = 0;
    world.Run(60);
    Claim();
    EXPECT_EQ(State().ActiveTournamentTier, "");
}

TEST_F(TournamentOfTest, OffersNoTileBackThatThePlayerOwns)
{
    UserMethods::PlayerState().ActiveTournamentTier = "iron";
    SetWins(5); // brings a tile back once a year
    Scenes::Load("Main");
    world.Run(3);
    EXPECT_TRUE(Find(InRun("wick/bubble")).IsActive()) << "the tile back isn't offered to a player without it";
    UserMethods::AddLocallyToInventory("TileBack_Leaf");
    Scenes::Load("Main");
    world.Run(3);
    OpenPage(TournamentsPage);
    EXPECT_FALSE(Find(InRun("wick/bubble")).IsActive());
}
