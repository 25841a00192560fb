#include "services/boosters/BoosterLoader.h"
#include "services/challenges/DailyChallengeController.h"
#include "services/commerce/Purchases.h"
#include "tests/support/NetworkOfTest.h"
#include "tests/support/PlayerOfTest.h"

#include <gtest/gtest.h>

namespace {

constexpr int64_t HoursUntilNextDay = 30; // longer than the pauses between daily challenges

// A tier whose fee has to be paid.
TournamentTier Iron() { return TournamentMethods::GetAllTournaments()[1]->tournamentTiers[1]; }

void AddMoney(PlayerOfTest& player, int32_t currency, int64_t amount)
{
    player.backend->GetPlayers().GetBooks().Book(player.id, currency, amount, "test", player.now);
    CommerceMethods::UpdateAvailableGems();
    CommerceMethods::UpdateAvailableDust();
    player.FinishRequests();
}

// Calls `buy`, ends the game before the backend can answer, and starts it again. Meanwhile the player has played a
// match on another device.
void EndBeforeTheAnswer(PlayerOfTest& player, const std::function<void()>& buy, int64_t hoursUntilNextStart = 0)
{
    const auto network = std::make_shared<NetworkOfTest>();
    player.FinishRequests();
    Methods::QueueExecutor()->Executor = network;
    network->isBroken = true;
    buy();
    player.PassSeconds(1);
    TWUserState otherDevices = UserMethods::PlayerState();
    otherDevices.Version += 10; // newer than the document on this device
    ++otherDevices.GamesPlayed;
    player.backend->GetPlayers().WriteDocument(player.id, "private_client_read_write_type", WriteJson(otherDevices));
    player.now += hoursUntilNextStart * Times::MillisecondsPerHour;
    player.StartGame();
    EXPECT_EQ(UserMethods::PlayerState().GamesPlayed, otherDevices.GamesPlayed);
}

} // namespace

// The wallet shows more than the player has, as if they had spent coins on another device. The backend refuses the
// purchase.
TEST(RefusedLater, TakesBackWhatWasGivenInAdvance)
{
    struct Case {
        const char* name;
        std::function<void()> buy;
        std::function<bool()> isThere; // whether the player has what was bought
    };
    const auto isRecharged = [] { return !TournamentMethods::IsBoosterLocked(*Booster::Load("mirror")); };
    const Case cases[] = {
        {"energy",
         [] {
             const auto refill = CommerceMethods::GetProductWithName("Refill_one_energy");
             Purchases::BuyEnergy(*refill, refill->prices.front(), /*count=*/1, /*energy=*/5, /*receiver=*/nullptr);
         },
         [] { return UserMethods::PlayerState().currentEnergy > 5; }},
        {"a tournament's fee",
         [] {
             TournamentMethods::EnterTournament(Iron());
             TournamentMethods::PayFee(*CommerceMethods::GetProductWithName("TournamentEntry_iron"));
         },
         &TournamentHelper::IsTournamentActive},
        {"a card that is recharged in a tournament",
         [] {
             TournamentMethods::EnterTournament(Iron());
             TournamentMethods::SetBoosterAsConsumed(*Booster::Load("mirror"));
             TournamentMethods::BuyRechargeProduct(*Booster::Load("mirror"), [](auto) {});
         },
         isRecharged},
    };
    for (const Case& given : cases) {
        SCOPED_TRACE(given.name);
        PlayerOfTest player;
        UserMethods::PlayerState().currentEnergy = 5;
        UserMethods::PlayerState().lastEnergyGivenTimestamp = CommonHelper::GetCurrentServerTicks();
        EndBeforeTheAnswer(player, [&] {
            CommerceMethods::LocalPredictCoinChange(1000);
            given.buy();
            EXPECT_TRUE(given.isThere());
        });
        EXPECT_FALSE(given.isThere());
        EXPECT_EQ(CommerceMethods::AvailableCoins(), 0);
    }
}

TEST(AnsweredLater, PurchasesAndChangesTakeEffectAtTheNextStart)
{
    PlayerOfTest player;
    AddMoney(player, Gems, 30);
    EndBeforeTheAnswer(player, [&] { EXPECT_TRUE(player.Buy("Unlimited_energy_small")); }, HoursUntilNextDay);
    EXPECT_EQ(player.GetBackendBalance(Gems), 0);
    EXPECT_TRUE(UserMethods::PlayerState().HasUserUnlimitedEnergy());

    EndBeforeTheAnswer(
        player,
        [&] {
            TWUserState& state = UserMethods::PlayerState();
            state.SetDailyChallenge(0, DailyChallengeController::Instance()->GetNewChallenge(0));
            state.GetDailyChallenge(0).CompletedAmountOnChallenge = 100;
            state.DailyChallengesUpdated();
            player.Claim(ProductConfigMethods::GetDailyQuestRewardProductName().value());
        },
        HoursUntilNextDay);
    EXPECT_EQ(UserMethods::PlayerState().GetDailyChallenge(0).ActiveChallenge, "");
    EXPECT_FALSE(UserMethods::PlayerState().GetDailyChallenge(0).IsCountDownFinished())
        << "there is no pause before the next challenge";

    EndBeforeTheAnswer(player, [] {
        const auto renamed = std::make_shared<TarnwickUser>(*UserMethods::Player());
        renamed->userNameForTag = renamed->username = "Robin";
        UserMethods::UpdateUsername(renamed, /*receiver=*/nullptr);
    });
    EXPECT_EQ(UserMethods::Player()->userNameForTag, "Robin");
}

// The device sleeps for so long that the game logs in again. The answer to a purchase comes as soon as the device
// wakes, or a little later, before the player is logged in.
TEST(AnsweredLater, APurchaseTakesEffectAfterASleep)
{
    for (const double delay : {0.2, 3.0}) {
        SCOPED_TRACE(delay);
        PlayerOfTest player;
        AddMoney(player, Gems, 30);
        const auto network = std::make_shared<NetworkOfTest>();
        network->delay = delay;
        Methods::QueueExecutor()->Executor = network;
        EXPECT_TRUE(player.Buy("Unlimited_energy_small"));
        // The purchase reaches the backend, but its answer is still on the way.
        player.PassSeconds(0.1);
        player.PassSeconds(0.1);
        EXPECT_EQ(player.GetBackendBalance(Gems), 0);
        Time::SetUtcNow(player.now + HoursUntilNextDay * Times::MillisecondsPerHour);
        player.PassSeconds(0.5);
        player.PassSeconds(5);
        player.FinishRequests();
        EXPECT_TRUE(UserMethods::LoggedIn());
        EXPECT_TRUE(UserMethods::PlayerState().HasUserUnlimitedEnergy());
    }
}

// The backend has carried out a purchase, but its answer was lost. When the backend repeats the answer, another
// purchase has made it outdated.
TEST(AnsweredLater, AnOutdatedAnswerDoesNotUndoALaterPurchase)
{
    PlayerOfTest player;
    AddMoney(player, Gems, 100);
    AddMoney(player, Dust, 500);
    const auto network = std::make_shared<NetworkOfTest>();
    Methods::QueueExecutor()->Executor = network;
    network->losesAnswers = true;
    EXPECT_TRUE(player.Buy("coin_pack_1"));
    // In the first frame the game sends the purchase, in the second it notices that the answer is lost.
    player.PassSeconds(1);
    player.PassSeconds(1);
    EXPECT_EQ(player.GetBackendBalance(Gems), 90); // the coins cost 10
    network->losesAnswers = false;
    network->failsPurchases = true;
    EXPECT_TRUE(player.Buy("b_mirror", CommerceMethods::DustCurrencyID));
    player.PassSeconds(5);
    player.PassSeconds(1);
    network->failsPurchases = false;
    player.FinishRequests();
    EXPECT_TRUE(CommerceHelper::IsUserOwningProduct("b_mirror"));
    EXPECT_EQ(CommerceMethods::AvailableGems(), player.GetBackendBalance(Gems));
    EXPECT_EQ(CommerceMethods::AvailableDust(), player.GetBackendBalance(Dust));
}

// The login reads the player's cards before the stored purchase is answered.
TEST(AnsweredLater, EachCopyOfACardIsCountedAndTheFirstIsMarkedAsNew)
{
    PlayerOfTest player;
    AddMoney(player, Dust, 1000);
    for (const int copies : {1, 2}) {
        EndBeforeTheAnswer(player, [&] { EXPECT_TRUE(player.Buy("b_mirror", CommerceMethods::DustCurrencyID)); });
        EXPECT_EQ(player.backend->GetPlayers().GetBooks().CountOwned(player.id, "b_mirror"), copies);
        EXPECT_EQ(BoosterHelper::GetBoosterItemFromInventory(*Booster::Load("mirror"))->count, copies);
        EXPECT_EQ(UserMethods::PlayerState().NewlyUnlockedBoosters, std::vector<std::string>{"mirror"});
    }

    // This time the purchase has reached the backend, and the login brings the card.
    const auto network = std::make_shared<NetworkOfTest>();
    Methods::QueueExecutor()->Executor = network;
    network->losesAnswers = true;
    EXPECT_TRUE(player.Buy("b_meteor", CommerceMethods::DustCurrencyID));
    player.PassSeconds(1); // the game sends the purchase
    network->isBroken = true;
    player.PassSeconds(1);
    EXPECT_EQ(player.backend->GetPlayers().GetBooks().CountOwned(player.id, "b_meteor"), 1);
    player.StartGame();
    EXPECT_EQ(UserMethods::PlayerState().NewlyUnlockedBoosters, (std::vector<std::string>{"mirror", "meteor"}));
}

// At the login, a gateway refuses the stored purchase once, while the wallets are read.
TEST(AnsweredLater, WalletsAreRightAfterAGatewayHasRefusedThePurchase)
{
    struct RefusingNetwork : NetworkOfTest {
        std::shared_ptr<HttpResponse> Request(const std::string& url, std::string body, Headers headers) override
        {
            if (url.ends_with("/commerce/purchase2"))
                failsPurchases = ++purchases == 1; // refuses only the first try
            else if (purchases == 1)               // another request, between the two tries
                *wasPending = Purchases::IsPendingInAnyRun("coin_pack_1");
            return NetworkOfTest::Request(url, std::move(body), std::move(headers));
        }
        bool* wasPending = nullptr;
        int purchases = 0; // how often a purchase was sent
    };
    PlayerOfTest player;
    AddMoney(player, Gems, 100);
    bool wasPending = false;
    player.makeNetwork = [&](const auto&) {
        const auto network = std::make_shared<RefusingNetwork>();
        network->wasPending = &wasPending;
        return network;
    };
    EndBeforeTheAnswer(player, [&] { EXPECT_TRUE(player.Buy("coin_pack_1")); });
    EXPECT_TRUE(wasPending) << "the shop offers a product again whose purchase is pending";
    EXPECT_FALSE(Purchases::IsPendingInAnyRun("coin_pack_1"));
    EXPECT_EQ(player.GetBackendBalance(Gems), 90);
    EXPECT_EQ(CommerceMethods::AvailableGems(), 90);
    EXPECT_EQ(CommerceMethods::AvailableCoins(), player.GetBackendBalance(Coins));
}
