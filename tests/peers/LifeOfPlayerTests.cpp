#include "peers/backend/BackendExecutor.h"
#include "tests/support/Chance.h"
#include "tests/support/LostAnswer.h"
#include "tests/support/PlayerOfTest.h"
#include "tests/support/TournamentWins.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <map>

using namespace OstrelConnector;

namespace {

constexpr size_t LakeCup = 1; // its index in the list of tournaments

// Loses some requests of the shop and some answers, and delivers some requests twice.
class UnreliableNetwork : public HttpExecutor {
public:
    explicit UnreliableNetwork(std::shared_ptr<Backend> backend) : m_backend(std::move(backend)) {}

    std::shared_ptr<HttpResponse> Request(const std::string& url, std::string body, Headers headers) override
    {
        enum Fault { LosesRequest = 1, RepeatsRequest, LosesAnswer }; // other numbers: no fault
        const int32_t fault = url.find("/commerce/") == url.npos ? 0 : Random::Range(0, 6);
        if (fault == LosesRequest) return std::make_shared<LostAnswer>();
        if (fault == RepeatsRequest) m_backend.Request(url, body, headers);
        const auto answer = m_backend.Request(url, std::move(body), std::move(headers));
        return fault == LosesAnswer ? std::make_shared<LostAnswer>() : answer;
    }

private:
    BackendExecutor m_backend;
};

// The money that the player should have, counted independently of the game and the backend.
class ExpectedBooks {
public:
    void Add(int32_t currency, int64_t amount) { m_money[currency] += amount; }
    // Also compares the game's balances and inventory with the backend's.
    void Check(PlayerOfTest& player) const
    {
        for (const int32_t currency : {Coins, Gems})
            EXPECT_EQ(player.GetBackendBalance(currency), m_money.contains(currency) ? m_money.at(currency) : 0)
                << "currency " << currency;
        EXPECT_EQ(CommerceMethods::AvailableCoins(), player.GetBackendBalance(Coins));
        EXPECT_EQ(CommerceMethods::AvailableGems(), player.GetBackendBalance(Gems));
        EXPECT_EQ(CommerceMethods::AvailableDust(), player.GetBackendBalance(Dust));
        std::map<std::string, int32_t> shown, owned;
        for (const Item& item : UserMethods::Player()->inventory.value())
            if (item.count > 0) shown[item.name] = item.count;
        for (const Item& item : player.backend->GetPlayers().GetBooks().GetInventory(player.id))
            owned[item.name] = item.count;
        EXPECT_EQ(shown, owned);
    }

private:
    std::map<int32_t, int64_t> m_money;
};

// Calls `interrupt` when the requests are on disk, but not answered yet.
void Interrupt(PlayerOfTest& player, const std::function<void()>& interrupt)
{
    player.PassSeconds(0); // this frame stores the requests
    player.PassSeconds(0); // this one sends only the oldest of them
    interrupt();
}

// One day: eight matches, of which half are won, the rewards of two tasks, and shopping. `interrupt` may restart the
// game or the backend. The amounts are those of the authored settings and products.
void LiveADay(PlayerOfTest& player, ExpectedBooks& expected, const std::function<void()>& interrupt)
{
    for (int match = 0; match < 8; ++match) {
        const bool isWon = match % 2 == 0;
        player.PlayMatch(isWon);
        if (isWon) expected.Add(Coins, 20);
        player.PassHours(0.2);
    }
    player.Claim("daily_quest_short");
    Interrupt(player, interrupt);
    player.Claim("daily_quest_short"); // a second time, which must give nothing: the task may still show as done
    player.FinishRequests();
    expected.Add(Coins, 40);
    expected.Add(Gems, 8);

    player.OpenPack(*CommerceMethods::GetProductWithName("quest_pack")); // the second task's reward
    player.FinishRequests();
    if (player.Buy("coin_pack_1")) {
        expected.Add(Gems, -10);
        expected.Add(Coins, 100);
    }
    Interrupt(player, interrupt);
    const char* const inCoins = nullptr; // the product's first price
    if (player.Buy("Refill_one_energy", inCoins, /*count=*/3)) expected.Add(Coins, -45);
    Interrupt(player, interrupt);
    player.FinishRequests();
}

void LiveAWeek(PlayerOfTest& player, const std::function<void()>& interrupt)
{
    ExpectedBooks expected;
    for (int day = 0; day < 7; ++day) {
        SCOPED_TRACE(day);
        LiveADay(player, expected, interrupt);
        if (day == 2) { // a tournament; the first entry to its wooden tier is free
            TournamentMethods::EnterTournament(
                TournamentMethods::GetAllTournaments()[LakeCup]->tournamentTiers.front());
            player.PassHours(1);
            SetTournamentWins(*player.backend, /*wins=*/4);
            UserMethods::UpdatePlayerState();
            player.FinishRequests();
            TournamentMethods::ClaimTournament(*TournamentHelper::GetActiveTournamentTier(),
                                               /*receiverBundle=*/nullptr);
            expected.Add(Coins, 120); // the prize for four wins
            Interrupt(player, interrupt);
        }
        player.PassHours(22);
        player.StartGame();
        expected.Check(player);
    }
    EXPECT_EQ(player.CountCards(), 10) << "these aren't the three start cards, and one from each day's pack";
}

} // namespace

TEST(LifeOfPlayer, BringsTheExpectedMoneyInAWeek)
{
    PlayerOfTest player;
    EXPECT_EQ(player.CountCards(), 3);
    EXPECT_EQ(EnergyMethods::AdditionalEnergyNeededForSelection(), 0) << "a new player can't pay for the first match";
    LiveAWeek(player, [] {});
}

TEST(LifeOfPlayer, BringsTheSameMoneyDespiteCrashesAndABadConnection)
{
    for (int run = 1; run <= CountRandomRuns() && !testing::Test::HasFailure(); ++run) {
        SCOPED_TRACE("run " + std::to_string(run));
        PlayerOfTest player("phone", static_cast<uint32_t>(1000 * run));
        player.makeNetwork = [](auto backend) { return std::make_shared<UnreliableNetwork>(std::move(backend)); };
        player.StartGame();
        int crashes = 0;
        LiveAWeek(player, [&] {
            if (++crashes % 3 == 0) player.StartBackend();
            if (crashes % 2 == 0) player.StartGame();
        });
    }
}

TEST(LifeOfPlayer, BringsThePacksCardOrARefundAfterARestart)
{
    PlayerOfTest player;
    player.backend->GetPlayers().GetBooks().Book(player.id, Gems, 140, "test", player.now); // two packs cost 120
    player.StartGame();
    // Chooses a card from the open pack, for which it costs nothing.
    const auto choose = [&](const char* card) {
        CommerceMethods::PurchaseProduct2(*CommerceMethods::GetBoosterProduct(card), CommerceMethods::CoinsCurrencyID,
                                          /*receiver=*/nullptr, CommerceMethods::SyncWallets);
    };
    ASSERT_TRUE(player.Buy("booster_pack_premium_picker"));
    player.FinishRequests();
    player.StartGame();
    choose("mirror"); // after a restart, the game shows the cards of the open pack again
    player.FinishRequests();
    EXPECT_TRUE(BoosterHelper::IsUserOwningBooster("mirror"));
    EXPECT_EQ(player.GetBackendBalance(Gems), 80) << "the pack's price, 60 gems, wasn't paid once";

    // The player also gets a card that was chosen just before the game ended.
    ASSERT_TRUE(player.Buy("booster_pack_premium_picker"));
    player.FinishRequests();
    choose("spark");
    Methods::QueueExecutor()->IsNetworkReachable = [] { return false; }; // until the restart
    player.PassSeconds(1);
    player.StartGame();
    EXPECT_TRUE(BoosterHelper::IsUserOwningBooster("spark"));
    EXPECT_EQ(player.GetBackendBalance(Gems), 20);

    // For a pack that was a reward, only the price of choosing from other cards is refunded, and the pack stays open.
    player.Buy("quest_pack");
    ASSERT_TRUE(player.Buy("booster_pack_premium_repick_1")); // 10 gems for other cards to choose from
    player.FinishRequests();
    player.StartGame();
    EXPECT_EQ(CommerceMethods::AvailableGems(), 10);
    for (int visit = 0; visit < 3; ++visit) {
        player.PassHours(73); // packs are refunded after three days
        player.StartGame();
        EXPECT_EQ(CommerceMethods::AvailableGems(), 20) << "the 10 gems weren't refunded once";
    }
    EXPECT_EQ(player.GetBackendBalance(Coins), 0);
    choose("twin");
    choose("muse"); // gives nothing, as the pack is used up
    player.FinishRequests();
    EXPECT_EQ(player.CountCards(), 6) << "these aren't the three start cards, and one from each pack";
}

TEST(LifeOfPlayer, BringsWhatWasBoughtOrClaimedJustBeforeTheGameEnded)
{
    PlayerOfTest player;
    Books& books = player.backend->GetPlayers().GetBooks();
    books.Book(player.id, Gems, 30, "test", player.now);
    books.Book(player.id, Coins, 450, "test", player.now); // 400 for a tournament, and 50 to recharge a card
    player.StartGame();
    const auto restartBeforeTheAnswer = [&] {
        Methods::QueueExecutor()->IsNetworkReachable = [] { return false; };
        player.PassSeconds(1);
        player.StartGame();
    };

    ASSERT_TRUE(player.Buy("TournamentEntry_iron"));
    constexpr size_t IronTier = 1;
    TournamentMethods::EnterTournament(TournamentMethods::GetAllTournaments()[LakeCup]->tournamentTiers[IronTier]);
    const auto card = Booster::Load("mirror"); // a rare card: to recharge it costs money
    TournamentMethods::SetBoosterAsConsumed(*card);
    player.FinishRequests();
    TournamentMethods::BuyRechargeProduct(*card, [](auto) {});
    restartBeforeTheAnswer();
    EXPECT_FALSE(TournamentMethods::IsBoosterLocked(*card)) << "the card was paid for, but isn't recharged";
    EXPECT_EQ(player.GetBackendBalance(Coins), 0);

    SetTournamentWins(*player.backend, /*wins=*/6);
    TournamentMethods::ClaimTournament(*TournamentHelper::GetActiveTournamentTier(), /*receiverBundle=*/nullptr);
    restartBeforeTheAnswer();
    EXPECT_EQ(CommerceMethods::AvailableCoins(), 840) << "the prize for six wins wasn't given once";
    EXPECT_EQ(player.CountCards(), 4) << "the card that belongs to the prize is missing";

    // Two tasks that are done: each text has the name, 0, the amount that was reached, and the matches that it took.
    UserMethods::PlayerState().ActiveChallenges = {"lay_tiles:0:75:3", "long_daily_quest:0:3:5"};
    UserMethods::PlayerState().m_activeDailyChallenges.clear();
    UserMethods::UpdatePlayerState();
    player.FinishRequests();
    player.Claim("daily_quest_short");
    player.Buy("quest_pack");
    restartBeforeTheAnswer();
    EXPECT_EQ(CommerceMethods::AvailableCoins(), 880) << "the task's 40 coins weren't given once";
    for (const int task : {0, 1})
        EXPECT_EQ(UserMethods::PlayerState().GetDailyChallenge(task).ActiveChallenge, "")
            << "a claimed task is still active";

    player.Claim("StarterPack");
    restartBeforeTheAnswer();
    EXPECT_EQ(player.GetBackendBalance(Gems), 8) << "the offer hasn't taken 30 gems, or the task hasn't brought 8";
    EXPECT_TRUE(UserMethods::PlayerState().HasUserUnlimitedEnergy()) << "the offer's contents are missing";
}
