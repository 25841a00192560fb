#include "platform/text/Dates.h"
#include "services/player/TWUserState.h"
#include "tests/support/NetworkOfTest.h"
#include "tests/support/PhoneOfTest.h"
#include "tests/tournaments/CupOfTest.h"

namespace {

struct Phone : PhoneOfTest {
    using PhoneOfTest::PhoneOfTest;

    void BeInRun(const std::string& tier, int32_t wins, int32_t losses)
    {
        TWUserState& state = UserMethods::PlayerState();
        state.TutorialPlayed = true;
        state.ActiveTournamentTier = tier;
        HaveWon(*backend, wins);
        state.TournamentLosses = losses;
        UserMethods::UpdatePlayerState();
        HaveAName();
        OpenMenus();
    }
    // As a player of level 12 with 1,000 coins.
    void OpenCups()
    {
        UserMethods::PlayerState().TutorialPlayed = true;
        UserMethods::UpdatePlayerState();
        const TWPublicUserState state{.userExperience = GameConfigMethods::GetLevelConfigForLevel(12).minXp};
        backend->GetPlayers().WriteDocument(Id(), Players::PublicReadDocument, WriteJson(state));
        GetBooks().Book(Id(), 1, 1000, "test", Time::UtcNow());
        HaveAName();
        world->Run(1);
        Start();
        TabBar::Instance()->ChangeTab(4, true);
        world->Run(2);
    }
    void Enter(std::string_view cup, size_t tier = 0) { TapOn(*CupOfTest::EnterButtons(cup).at(tier), 2); }
};

} // namespace

TEST(TournamentLife, AMatchThatWasCutOffIsLost)
{
    Phone phone;
    phone.BeInRun("wood", 2, 0);
    TournamentMethods::m_previousTournamentGameWasWon = true;
    Preferences::Current().Set("tournamentGame", "true");
    Preferences::Current().Save();
    phone.world->Run(1);
    phone.Start();
    EXPECT_EQ(UserMethods::PlayerState().TournamentWins, 2);
    EXPECT_EQ(UserMethods::PlayerState().TournamentLosses, 1);
    phone.Start();
    EXPECT_EQ(UserMethods::PlayerState().TournamentLosses, 1) << "once";
}

TEST(TournamentLife, AMatchOfARunThatWasClaimedElsewhereCountsForNoOther)
{
    Phone phone;
    Preferences::Current().Set("tournamentGame", "won");
    Preferences::Current().Save();
    phone.BeInRun("", 0, 0);
    phone.BeInRun("wood", 0, 0);
    EXPECT_EQ(UserMethods::PlayerState().TournamentWins, 0);
}

TEST(TournamentLife, AClaimThatWasCutOffIsPaid)
{
    Phone phone;
    phone.BeInRun("wood", 4, 3);
    ASSERT_EQ(MenuOfTest::View(), "tournaments") << "the menus begin where something waits";
    const int64_t coins = phone.Has(1);
    phone.Tap(CupOfTest::InRun("claim"), 1);
    EXPECT_EQ(MenuOfTest::View(), "tournament_reward_popup");
    phone.Start();
    EXPECT_EQ(MenuOfTest::View(), "home");
    EXPECT_EQ(phone.Has(1), coins + 120);
    EXPECT_EQ(UserMethods::PlayerState().ActiveTournamentTier, "");
}

// Also over New Year, when the dates are the next year's already, on a leap day, and after a clock that was ahead.
TEST(TournamentLife, ARunIsPaidWheneverItIsClaimed)
{
    struct Case {
        const char* enteredAt;
        const char* claimedAt;
        const char* cup;
        int32_t wins;
        int64_t coins;
        const char* tileBack;
        const char* record;
    };
    const Case cases[] = {
        {"2026-12-20T12:00:00", "2027-01-02T12:00:00", "FEAST OF WINTER", 7, 650, "TileBack_Snow", "winter_2026,7"},
        {"2028-02-28T23:00:00", "2028-02-29T12:00:00", "LAKE CUP", 5, 160, "TileBack_Leaf", "wood_2028,5"},
        {"2027-06-20T12:00:00", "2026-06-20T12:00:00", "FEAST OF SUMMER", 7, 650, "TileBack_Sun", "summer_2026,7"},
    };
    for (const Case& given : cases) {
        SCOPED_TRACE(given.claimedAt);
        Phone phone(given.enteredAt);
        phone.OpenCups();
        phone.Enter(given.cup);
        ASSERT_TRUE(CupOfTest::ShowsRun());
        HaveWon(*phone.backend, given.wins);
        UserMethods::PlayerState().TournamentLosses = 1;
        UserMethods::UpdatePlayerState();
        phone.world->Run(1);
        const int64_t coins = phone.Has(1);

        phone.Start(given.claimedAt);
        if (MenuOfTest::View() != "tournaments") TabBar::Instance()->ChangeTab(4, true);
        phone.world->Run(2);
        phone.Tap(CupOfTest::InRun("wick/bubble/collect"), 12);
        EXPECT_EQ(phone.GetBooks().CountOwned(phone.Id(), given.tileBack), 1);
        UserMethods::PlayerState().TournamentLosses = 3;
        phone.OpenMenus();
        phone.Tap(CupOfTest::InRun("claim"), 12);
        phone.Start();
        EXPECT_EQ(phone.Has(1), coins + given.coins);
        EXPECT_EQ(UserMethods::PlayerState().ActiveTournamentTier, "");
        EXPECT_EQ(UserMethods::PlayerState().TournamentHighestWins, TWUserState::List{given.record});
    }
}

TEST(TournamentLife, LastYearsFeastIsOver)
{
    Phone phone("2026-12-20T12:00:00");
    phone.OpenCups();
    phone.Enter("FEAST OF WINTER");
    HaveWon(*phone.backend, 4);
    UserMethods::UpdatePlayerState();
    phone.world->Run(1);
    phone.Start("2027-01-02T12:00:00");
    ASSERT_EQ(MenuOfTest::View(), "tournaments") << "something waits there";
    EXPECT_EQ(MenuOfTest::Text(CupOfTest::InRun("head/time/left")), "It's over");
    Screen::Save("cups_last_years");
    phone.Tap(CupOfTest::InRun("head/back"), 1);
    EXPECT_TRUE(CupOfTest::ShowsRun()) << "there is nothing else to do";
}

// The third win of the school ends it, and brings a card that is given once a year.
TEST(TournamentLife, TheGreatButtonTakesTheCardFirst)
{
    Phone phone;
    phone.BeInRun("school", 3, 0);
    ASSERT_EQ(MenuOfTest::View(), "tournaments");
    phone.world->Run(1);
    Screen::Save("cups_school_card");
    const int64_t coins = phone.Has(1), cards = phone.CountCards();
    phone.Tap(CupOfTest::InRun("claim"), 12);
    EXPECT_EQ(phone.CountCards(), cards + 1);
    EXPECT_EQ(phone.Has(1), coins);
    Screen::Save("cups_school_prize");
    phone.Tap(CupOfTest::InRun("claim"), 12);
    EXPECT_EQ(phone.Has(1), coins + 80);
    EXPECT_FALSE(CupOfTest::ShowsRun());
    phone.Start();
    EXPECT_EQ(phone.CountCards(), cards + 1);
    EXPECT_EQ(phone.Has(1), coins + 80);
}

TEST_F(CupOfTest, GivesAllOfTheLastWinHoweverEarlyItIsTaken)
{
    Books& books = LocalPeers::Current().GetBackend()->GetPlayers().GetBooks();
    const int64_t player = UserMethods::Player()->userId;
    for (const double seconds : {0.3, 1.5, 4.0, 6.5, 9.0}) {
        SCOPED_TRACE(seconds);
        UserMethods::PlayerState().ActiveTournamentTier = "wood";
        UserMethods::PlayerState().TournamentHighestWins.clear();
        UserMethods::PlayerState().TournamentLosses = 0;
        books.DeleteLatestClaim(player, "record 2026"); // as if it were the next year
        books.Claim(player, "entry TournamentEntry_wood", std::to_string(seconds), 0);
        UserMethods::PlayerState().TournamentWins = 2;
        ReturnFromMatch(true, 0);
        UserMethods::PlayerState().TournamentLosses = 3;
        const int64_t coins = books.GetBalance(player, 1), gems = books.GetBalance(player, 10);
        world.Run(seconds);
        for (int tap = 0; tap < 4 && ShowsRun(); ++tap)
            Tap(InRun("claim"), 12);
        EXPECT_EQ(books.GetBalance(player, 1), coins + 80);
        EXPECT_EQ(books.GetBalance(player, 10), gems + 5);
    }
}

TEST_F(CupOfTest, EndsWhenItsFeeCantBePaid)
{
    const auto network = std::make_shared<NetworkOfTest>();
    Methods::QueueExecutor()->Executor = network;
    Books& books = LocalPeers::Current().GetBackend()->GetPlayers().GetBooks();
    const int64_t player = UserMethods::Player()->userId;
    const int64_t spent = books.GetBalance(player, 1) - 50; // on another device
    books.Book(player, 1, -spent, "test", 0);
    Find("popup_queue").SetActive(true);
    OpenPage(4);
    for (const bool goesOn : {false, true}) {
        CommerceMethods::LocalPredictCoinChange(1000 - CommerceMethods::AvailableCoins());
        network->delay = 3;
        Enter("LAKE CUP", 1);
        EXPECT_TRUE(ShowsRun()) << "at once";
        if (goesOn) Tap(InRun("play"), 1);
        EXPECT_EQ(IsChoosing(), goesOn);
        network->delay = 0;
        world.Run(6);
        EXPECT_EQ(View(), "out_of_currency_popup");
        EXPECT_EQ(State().ActiveTournamentTier, "");
        EXPECT_EQ(CommerceMethods::AvailableCoins(), 50);
        Screen::Save("cups_fee_refused");
        Back();
        EXPECT_FALSE(ShowsRun() || IsChoosing());
    }

    books.Book(player, 1, spent, "test", 0);
    CommerceMethods::UpdateAvailableCoins();
    world.Run(1);
    std::string& address = Methods::QueueExecutor()->ApiUrl;
    const std::string right = std::exchange(address, address + "nowhere/");
    Enter("LAKE CUP", 1);
    world.Run(2);
    address = right;
    EXPECT_TRUE(ShowsRun()) << "no other answer ends it";
    EXPECT_EQ(CommerceMethods::AvailableCoins(), spent + 50);
}

// The game showed more money than there was, and ended before the answer.
TEST(TournamentLife, ARunWhoseFeeIsRefusedLaterEndsThenAndSaysWhy)
{
    Phone phone;
    phone.OpenCups();
    phone.GetBooks().Book(Phone::Id(), 1, -700, "test", 0); // on another device
    const auto network = std::make_shared<NetworkOfTest>();
    network->isBroken = true;
    Methods::QueueExecutor()->Executor = network;
    phone.Enter("LAKE CUP", 1);
    ASSERT_TRUE(CupOfTest::ShowsRun());
    phone.Start();
    EXPECT_EQ(UserMethods::PlayerState().ActiveTournamentTier, "");
    EXPECT_EQ(MenuOfTest::View(), "out_of_currency_popup");
    Screen::Save("cups_fee_refused_later");
    Touch::PressBack();
    phone.world->Run(2);
    EXPECT_EQ(MenuOfTest::View(), "home");
    EXPECT_EQ(CommerceMethods::AvailableCoins(), 300);
}

TEST_F(CupOfTest, ShowsTheRunAgainWhosePrizeIsRefusedLate)
{
    const auto network = std::make_shared<NetworkOfTest>();
    Methods::QueueExecutor()->Executor = network;
    UserMethods::PlayerState().ActiveTournamentTier = "wood";
    UserMethods::PlayerState().TournamentLosses = 3;
    Win(4);
    Scenes::Load("Main");
    world.Run(4);
    std::string& address = Methods::QueueExecutor()->ApiUrl;
    const std::string right = std::exchange(address, address + "nowhere/");
    network->delay = 30;
    Tap(InRun("claim"), 20);
    ASSERT_EQ(View(), "tournaments");
    EXPECT_FALSE(ShowsRun()) << "the prize was in the chest";
    world.RunUntil(&TournamentHelper::IsTournamentActive, 200);
    address = right;
    world.Run(1);
    ASSERT_TRUE(ShowsRun());
    EXPECT_EQ(Text(InRun("shield/lantern/wins")), "4");
    network->delay = 0;
    Tap(InRun("claim"), 12);
    EXPECT_EQ(State().ActiveTournamentTier, "");
}

TEST_F(CupOfTest, KeepsAPrizeThatTheBackendRefuses)
{
    UserMethods::PlayerState().ActiveTournamentTier = "wood";
    UserMethods::PlayerState().TournamentLosses = 3;
    Win(4);
    Scenes::Load("Main");
    world.Run(4);
    const int64_t coins = CommerceMethods::AvailableCoins();
    std::string& address = Methods::QueueExecutor()->ApiUrl;
    const std::string right = std::exchange(address, address + "nowhere/");
    Collect();
    Tap(InRun("claim"), 8);
    address = right;
    EXPECT_EQ(View(), "alert");
    EXPECT_EQ(CommerceMethods::AvailableCoins(), coins);
    Back();
    ASSERT_TRUE(ShowsRun());
    Tap(InRun("claim"), 12);
    EXPECT_EQ(CommerceMethods::AvailableCoins(), coins + 120);
    EXPECT_FALSE(ShowsRun());
}

// The school's card ends its run, too. A run that is gone couldn't offer a refused one again.
TEST_F(CupOfTest, ItsPrizeWaitsForWhatIsGivenOnce)
{
    const auto network = std::make_shared<NetworkOfTest>();
    Methods::QueueExecutor()->Executor = network;
    UserMethods::PlayerState().ActiveTournamentTier = "school";
    Win(3);
    Scenes::Load("Main");
    world.Run(4);
    network->delay = 60;
    Tap(InRun("claim"), 20);
    while (View() != "tournaments")
        Back();
    Tap(InRun("claim"), 2);
    EXPECT_EQ(View(), "alert") << "which says so";
    Screen::Save("cups_prize_waits");
    Back();
    EXPECT_EQ(View(), "tournaments");
    EXPECT_EQ(State().ActiveTournamentTier, "school");
    network->delay = 0;
    world.Run(60);
    Tap(InRun("claim"), 12);
    EXPECT_EQ(State().ActiveTournamentTier, "");
}

TEST_F(CupOfTest, OffersNoTileBackThatThePlayerHas)
{
    UserMethods::PlayerState().ActiveTournamentTier = "iron";
    Win(5);
    Scenes::Load("Main");
    world.Run(3);
    EXPECT_TRUE(Find(InRun("wick/bubble")).IsActive());
    UserMethods::AddLocallyToInventory("TileBack_Leaf");
    Scenes::Load("Main");
    world.Run(3);
    OpenPage(4);
    EXPECT_FALSE(Find(InRun("wick/bubble")).IsActive());
}
