#include "services/boosters/BoosterLoader.h"
#include "services/challenges/DailyChallengeController.h"
#include "services/commerce/Purchases.h"
#include "tests/support/NetworkOfTest.h"
#include "tests/support/PlayerOfTest.h"

#include <gtest/gtest.h>

namespace {

constexpr int64_t NextDay = 30; // hours

TournamentTier Iron() { return TournamentMethods::GetAllTournaments()[1]->tournamentTiers[1]; }

void Give(PlayerOfTest& player, int32_t currency, int64_t amount)
{
    player.backend->GetPlayers().GetBooks().Book(player.id, currency, amount, "test", player.now);
    CommerceMethods::UpdateAvailableGems();
    CommerceMethods::UpdateAvailableDust();
    player.Settle();
}

// Whatever is bought now is answered in a later run of the game. Meanwhile the player goes on on another device.
void EndBeforeTheAnswer(PlayerOfTest& player, const std::function<void()>& buy, int64_t hoursUntilNextStart = 0)
{
    const auto network = std::make_shared<NetworkOfTest>();
    player.Settle();
    Methods::QueueExecutor()->Executor = network;
    network->isBroken = true;
    buy();
    player.Pass(1);
    TWUserState others = UserMethods::PlayerState();
    others.Version += 10;
    ++others.GamesPlayed;
    player.backend->GetPlayers().WriteDocument(player.id, "private_client_read_write_type", WriteJson(others));
    player.now += hoursUntilNextStart * Times::MillisecondsPerHour;
    player.StartGame();
    EXPECT_EQ(UserMethods::PlayerState().GamesPlayed, others.GamesPlayed);
}

} // namespace

// The wallet was shown too full, as after spending on another device.
TEST(RefusedLater, TakesBackWhatWasGivenInAdvance)
{
    struct Case {
        const char* name;
        std::function<void()> buy;
        std::function<bool()> isThere;
    };
    const auto isRecharged = [] { return !TournamentMethods::IsBoosterLocked(*Booster::Load("mirror")); };
    const Case cases[] = {
        {"energy",
         [] {
             const auto refill = CommerceMethods::GetProductWithName("Refill_one_energy");
             Purchases::BuyEnergy(*refill, refill->prices.front(), 1, 5, nullptr);
         },
         [] { return UserMethods::PlayerState().currentEnergy > 5; }},
        {"a cup",
         [] {
             TournamentMethods::EnterTournament(Iron());
             TournamentMethods::PayFee(*CommerceMethods::GetProductWithName("TournamentEntry_iron"));
         },
         &TournamentHelper::IsTournamentActive},
        {"a card of a cup",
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

TEST(AnsweredLater, WhatWasPaidIsThere)
{
    PlayerOfTest player;
    Give(player, 10, 30);
    EndBeforeTheAnswer(player, [&] { EXPECT_TRUE(player.Buy("Unlimited_energy_small")); }, NextDay);
    EXPECT_EQ(player.BackendHas(10), 0);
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
        NextDay);
    EXPECT_EQ(UserMethods::PlayerState().GetDailyChallenge(0).ActiveChallenge, "");
    EXPECT_FALSE(UserMethods::PlayerState().GetDailyChallenge(0).IsCountDownFinished())
        << "the next task would bring nothing";

    EndBeforeTheAnswer(player, [] {
        const auto renamed = std::make_shared<TarnwickUser>(*UserMethods::Player());
        renamed->userNameForTag = renamed->username = "Robin";
        UserMethods::UpdateUsername(renamed, nullptr);
    });
    EXPECT_EQ(UserMethods::Player()->userNameForTag, "Robin");
}

// After a long absence the game begins anew. The answer may be there as soon as the device wakes, or come before the
// player is logged in again.
TEST(AnsweredLater, WhatIsAnsweredAfterASleepIsThere)
{
    for (const double delay : {0.2, 3.0}) {
        SCOPED_TRACE(delay);
        PlayerOfTest player;
        Give(player, 10, 30);
        const auto network = std::make_shared<NetworkOfTest>();
        network->delay = delay;
        Methods::QueueExecutor()->Executor = network;
        EXPECT_TRUE(player.Buy("Unlimited_energy_small"));
        player.Pass(0.1);
        player.Pass(0.1);
        EXPECT_EQ(player.BackendHas(10), 0);
        Time::SetUtcNow(player.now + NextDay * Times::MillisecondsPerHour);
        player.Pass(0.5);
        player.Pass(5);
        player.Settle();
        EXPECT_TRUE(UserMethods::LoggedIn());
        EXPECT_TRUE(UserMethods::PlayerState().HasUserUnlimitedEnergy());
    }
}

// The purchase was carried out, but another has overtaken it since: its first answer is out of date.
TEST(AnsweredLater, WhatHasComeMeanwhileStays)
{
    PlayerOfTest player;
    Give(player, 10, 100);
    Give(player, 11, 500);
    const auto network = std::make_shared<NetworkOfTest>();
    Methods::QueueExecutor()->Executor = network;
    network->losesAnswers = true;
    EXPECT_TRUE(player.Buy("coin_pack_1"));
    player.Pass(1);
    player.Pass(1);
    EXPECT_EQ(player.BackendHas(10), 90);
    network->losesAnswers = false;
    network->isRefusing = true;
    EXPECT_TRUE(player.Buy("b_mirror", "11"));
    player.Pass(5);
    player.Pass(1);
    network->isRefusing = false;
    player.Settle();
    EXPECT_TRUE(CommerceHelper::IsUserOwningProduct("b_mirror"));
    EXPECT_EQ(CommerceMethods::AvailableGems(), player.BackendHas(10));
    EXPECT_EQ(CommerceMethods::AvailableDust(), player.BackendHas(11));
}

// The login reads the player's cards before the stored purchase is answered.
TEST(AnsweredLater, EachCopyIsCountedAndTheFirstIsNew)
{
    PlayerOfTest player;
    Give(player, 11, 1000);
    for (const int copies : {1, 2}) {
        EndBeforeTheAnswer(player, [&] { EXPECT_TRUE(player.Buy("b_mirror", "11")); });
        EXPECT_EQ(player.backend->GetPlayers().GetBooks().CountOwned(player.id, "b_mirror"), copies);
        EXPECT_EQ(BoosterHelper::GetBoosterItemFromInventory(*Booster::Load("mirror"))->count, copies);
        EXPECT_EQ(UserMethods::PlayerState().NewlyUnlockedBoosters, std::vector<std::string>{"mirror"});
    }

    // This time the backend has heard of it, and the login brings the card.
    const auto network = std::make_shared<NetworkOfTest>();
    Methods::QueueExecutor()->Executor = network;
    network->losesAnswers = true;
    EXPECT_TRUE(player.Buy("b_meteor", "11"));
    player.Pass(1);
    network->isBroken = true;
    player.Pass(1);
    EXPECT_EQ(player.backend->GetPlayers().GetBooks().CountOwned(player.id, "b_meteor"), 1);
    player.StartGame();
    EXPECT_EQ(UserMethods::PlayerState().NewlyUnlockedBoosters, (std::vector<std::string>{"mirror", "meteor"}));
}

// A gateway refuses the stored purchase at the login, which reads the wallets meanwhile.
TEST(AnsweredLater, ThePurseIsShownAsItIs)
{
    struct Road : NetworkOfTest {
        std::shared_ptr<HttpResponse> Request(const std::string& url, std::string body, Headers headers) override
        {
            if (url.ends_with("/commerce/purchase2"))
                isRefusing = ++purchases == 1;
            else if (purchases == 1)
                *wasOrdered = Purchases::IsOrdered("coin_pack_1");
            return NetworkOfTest::Request(url, std::move(body), std::move(headers));
        }
        bool* wasOrdered = nullptr;
        int purchases = 0;
    };
    PlayerOfTest player;
    Give(player, 10, 100);
    bool wasOrdered = false;
    player.makeWire = [&](const auto&) {
        const auto network = std::make_shared<Road>();
        network->wasOrdered = &wasOrdered;
        return network;
    };
    EndBeforeTheAnswer(player, [&] { EXPECT_TRUE(player.Buy("coin_pack_1")); });
    EXPECT_TRUE(wasOrdered) << "or the shop would sell it again";
    EXPECT_FALSE(Purchases::IsOrdered("coin_pack_1"));
    EXPECT_EQ(player.BackendHas(10), 90);
    EXPECT_EQ(CommerceMethods::AvailableGems(), 90);
    EXPECT_EQ(CommerceMethods::AvailableCoins(), player.BackendHas(1));
}
