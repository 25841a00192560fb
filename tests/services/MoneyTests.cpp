#include "platform/files/Preferences.h"
#include "services/boosters/BoosterLoader.h"
#include "services/challenges/DailyChallengeController.h"
#include "services/commerce/EnergyConfigMethods.h"
#include "services/commerce/ShopConfigMethods.h"
#include "services/settings/CommonMethods.h"
#include "services/settings/GameConfigMethods.h"
#include "tests/support/NetworkOfTest.h"
#include "tests/support/PlayerOfTest.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <set>

using namespace OstrelConnector;

namespace {

class MoneyTest : public testing::Test {
protected:
    // Replaces a document in the settings that the backend has sent.
    static void SetDocument(const std::string& name, const std::string& text)
    {
        const auto settings = CommonMethods::GetSettings();
        std::erase_if(*settings->properties, [&](const auto& property) { return property.key == name; });
        settings->properties->push_back({name, text});
        Methods::Persistence()->Put("client_settings", settings);
    }
    static CommerceProduct ProductWithPrice(int32_t currency, int64_t amount)
    {
        CommerceProduct product;
        product.name = "thing";
        product.prices = {{currency, amount}};
        return product;
    }
    int64_t ServerTicks() const { return CommonHelper::GetCurrentServerTicks(); }

    PlayerOfTest player;
};

} // namespace

TEST_F(MoneyTest, WalletsReportEveryChange)
{
    std::vector<std::pair<int64_t, bool>> reported; // the amount, and whether the screen counts up or down to it
    CommerceMethods::CoinWalletRefreshedEvent().Add(
        &player, [&](const CommerceWallet& wallet, bool animate) { reported.emplace_back(wallet.amount, animate); });
    CommerceMethods::LocalPredictCoinChange(30);
    CommerceMethods::LocalPredictCoinChange(-50);
    // When a listener is added, the amount is reported to all listeners.
    CommerceMethods::RegisterCoinWalletListener(&player, [](const CommerceWallet&, bool) {});
    CommerceMethods::UpdateAvailableCoins(); // the backend knows of no coins
    player.FinishRequests();
    EXPECT_EQ(reported, (std::vector<std::pair<int64_t, bool>>{{30, false}, {-20, false}, {-20, true}, {0, true}}));

    CommerceMethods::LocalPredictGemChange(359); // three products cost 360
    EXPECT_FALSE(CommerceMethods::CanAffordProduct(ProductWithPrice(Gems, 120), CommerceMethods::GemsCurrencyID, 3));
    CommerceMethods::LocalPredictGemChange(1);
    EXPECT_TRUE(CommerceMethods::CanAffordProduct(ProductWithPrice(Gems, 120), CommerceMethods::GemsCurrencyID, 3));
    constexpr int64_t NoProducts = 0; // so only the missing price can be the reason
    EXPECT_FALSE(
        CommerceMethods::CanAffordProduct(ProductWithPrice(Gems, 120), CommerceMethods::CoinsCurrencyID, NoProducts))
        << "a product without a price in coins can be bought for coins";
}

// The bar holds 20, and 10 come back every 10 minutes: the defaults, as the settings have no levels of the bar. The
// card "first_aid" costs 3 (`power`) in each match.
TEST_F(MoneyTest, EnergyIsUsedUpAndComesBackInSteps)
{
    SetDocument("EnergyConfig1", R"({"canOvershootEnergy":true,"powerLevel":{"name":"first_aid","power":3}})");
    EnergyConfigMethods::Init();
    TWUserState& state = UserMethods::PlayerState();
    // Sets the energy, and returns what it becomes `minutes` after the last gain.
    const auto regenerateFrom = [&](int32_t energy, double minutes) {
        state.currentEnergy = energy;
        state.lastEnergyGivenTimestamp = ServerTicks() - static_cast<int64_t>(minutes * Times::TicksPerMinute);
        EnergyMethods::TryRegenerateEnergy();
        return state.currentEnergy;
    };
    EXPECT_EQ(regenerateFrom(5, 25), 20);
    EXPECT_EQ((ServerTicks() - state.lastEnergyGivenTimestamp) / Times::TicksPerMinute, 5)
        << "the minutes since the second gain don't count for the next one";
    EXPECT_EQ(regenerateFrom(5, 10), 5) << "energy has come back before the period was over";
    EXPECT_EQ(regenerateFrom(5, -60), 5) << "energy has changed, though the last gain lies in the future";
    state.currentEnergy = -1; // a new player's
    state.lastEnergyGivenTimestamp = 0;
    EnergyMethods::TryRegenerateEnergy();
    EXPECT_EQ(state.currentEnergy, 20) << "a new player's bar isn't full";

    regenerateFrom(17, 6);
    EXPECT_EQ(EnergyMethods::TimeUntilEnergyFullTimestamp(), 4 * Times::TicksPerMinute);
    regenerateFrom(5, 6);
    EXPECT_EQ(EnergyMethods::TimeUntilEnergyFullTimestamp(), 14 * Times::TicksPerMinute) << "wrong time for two gains";

    const auto hand = [] { return std::vector<std::string>{"first_aid", "", "spark"}; };
    BoosterHelper::GetSelectedHand(BoosterSelectType::Classic) = hand();
    state.currentEnergy = 3;
    EXPECT_EQ(EnergyMethods::AdditionalEnergyNeededForSelection(), 1)
        << "a card that isn't in the settings must cost 1";
    state.currentEnergy = 20;
    EnergyMethods::TryConsumeEnergyForSelection();
    EXPECT_EQ(state.currentEnergy, 20)
        << "energy was used, though it must cost nothing to play with fewer than four cards";
    UserMethods::AddLocallyToInventory("b_spark"); // the fourth card
    EnergyMethods::TryConsumeEnergyForSelection();
    EXPECT_EQ(state.currentEnergy, 16); // 3 for "first_aid" and 1 for "spark"
    EXPECT_EQ(state.lastEnergyGivenTimestamp, ServerTicks()) << "the wait for energy didn't begin at the first use";
    EnergyMethods::RefillEnergyAmount(10, /*withOverShoot=*/false);
    EXPECT_EQ(state.currentEnergy, 20);
    EnergyMethods::RefillEnergyAmount(10, /*withOverShoot=*/true);
    EXPECT_EQ(state.currentEnergy, 30);
    EnergyMethods::RefillEnergyAmount(10, /*withOverShoot=*/false);
    EXPECT_EQ(state.currentEnergy, 30) << "a refill has removed energy beyond the end of the bar";
    CommerceMethods::PurchaseUnlimitedEnergy(*CommerceMethods::GetProductWithName("Unlimited_energy_big"));
    CommerceMethods::PurchaseUnlimitedEnergy(*CommerceMethods::GetProductWithName("Unlimited_energy_small"));
    EXPECT_EQ(state.UnlimitedEnergyEnds(), 48 * Times::MillisecondsPerHour); // the time that is left
    EXPECT_EQ(state.UnlimitedEnergyType, 2) << "the small product has replaced the big one, which lasts longer";
    EnergyMethods::TryConsumeEnergyForSelection();
    EXPECT_EQ(state.currentEnergy, 30) << "a match has used energy, though it is unlimited";
}

// The device's clock is a year ahead at first, and is then corrected.
TEST_F(MoneyTest, AClockThatWasAheadCostsNothing)
{
    const int64_t now = player.now;
    const auto claim = [&] {
        const int64_t before = player.GetBackendBalance(Gems);
        player.Claim("daily_quest_short");
        player.FinishRequests();
        return player.GetBackendBalance(Gems) - before;
    };
    const auto win = [&] {
        const int64_t before = player.GetBackendBalance(Coins);
        player.WinMatch();
        return player.GetBackendBalance(Coins) - before;
    };
    player.now += 365 * Times::MillisecondsPerDay;
    player.StartGame();
    while (win() > 0) { // until the day's limit is reached
    }
    EXPECT_EQ(claim(), 8); // gems
    TWUserState& ahead = UserMethods::PlayerState();
    // Makes the slots of the short and the long challenge, and begins the pause before the next ones.
    for (const int32_t slot : {0, 1}) {
        ahead.GetDailyChallenge(slot);
        DailyChallengeController::Instance()->ResetChallenge(slot);
    }
    ahead.currentEnergy = 5;
    ahead.lastEnergyGivenTimestamp = ServerTicks();
    UserMethods::UpdatePlayerState();
    player.FinishRequests();

    player.now = now;
    player.StartGame();
    EXPECT_EQ(win(), 20); // coins
    EXPECT_EQ(claim(), 8);
    EXPECT_EQ(claim(), 0) << "the same reward was given twice";
    EXPECT_EQ(UserMethods::PlayerState().currentEnergy, 10) << "the player must have 5, and 5 from the reward";
    player.PassHours(0.5);
    EnergyMethods::TryRegenerateEnergy();
    EXPECT_EQ(UserMethods::PlayerState().currentEnergy, 20);
    player.PassHours(8); // the pause before the next short challenge; it is 20 hours for the long one
    EXPECT_TRUE(UserMethods::PlayerState().GetDailyChallenge(0).IsCountDownFinished());
    EXPECT_FALSE(UserMethods::PlayerState().GetDailyChallenge(1).IsCountDownFinished());
    player.PassHours(12);
    EXPECT_TRUE(UserMethods::PlayerState().GetDailyChallenge(1).IsCountDownFinished());
}

// The reward brings 5 energy, and the player has 2 before. In the backend, energy is a product, "AddEnergy", which the
// game uses up when it adds it to the bar.
TEST_F(MoneyTest, EnergyOfAChallengeIsGivenOnceWheneverTheGameEnds)
{
    const auto breakNetwork = [&] {
        const auto network = std::make_shared<NetworkOfTest>();
        network->isBroken = true;
        Methods::QueueExecutor()->Executor = network;
    };
    const auto claim = [&] { player.Claim("daily_quest_short"); };
    const std::pair<const char*, std::function<void()>> ends[] = {
        {"before the claim has reached the backend",
         [&] {
             breakNetwork();
             claim();
         }},
        {"before the backend knows that the energy was used up",
         [&] {
             claim();
             player.WaitUntil([] { return UserMethods::PlayerState().currentEnergy == 7; });
             EXPECT_EQ(player.backend->GetPlayers().GetBooks().CountOwned(player.id, "AddEnergy"), 5);
             breakNetwork();
         }},
        {"after the backend has answered everything",
         [&] {
             claim();
             player.FinishRequests();
         }},
    };
    for (const auto& [when, play] : ends) {
        SCOPED_TRACE(when);
        UserMethods::PlayerState().currentEnergy = 2;
        UserMethods::PlayerState().lastEnergyGivenTimestamp = ServerTicks();
        UserMethods::UpdatePlayerState();
        play();
        player.PassSeconds(1);
        player.StartGame();
        EXPECT_EQ(UserMethods::PlayerState().currentEnergy, 7);
        EXPECT_EQ(player.backend->GetPlayers().GetBooks().CountOwned(player.id, "AddEnergy"), 0);
        player.PassHours(8); // until the next challenge
    }
}

TEST_F(MoneyTest, EachStartOpensOneUnopenedBundle)
{
    Books& books = player.backend->GetPlayers().GetBooks();
    books.AddToInventory(player.id, "bundle_all_card", 2);
    for (const int opened : {1, 2, 2}) { // after each start, in total
        player.StartGame();
        EXPECT_EQ(books.CountOwned(player.id, "bundle_all_card"), 2 - opened);
        EXPECT_EQ(std::ssize(UserMethods::PlayerState().LastPurchasedBoosters), opened)
            << "a bundle didn't give one card";
    }
}

TEST_F(MoneyTest, PeriodsWithoutAdvertisingAreNeverShortened)
{
    CommerceProduct product;
    // Buys the product when `before` days without advertising are left, and returns how many there are then. -1 stands
    // for no end.
    const auto buyWithDaysLeft = [&](int32_t before, const char* config) {
        int64_t& end = UserMethods::PlayerState().AdsFreeTimestamp;
        end = before < 0 ? before : ServerTicks() + before * Times::TicksPerDay;
        product.config = config;
        CommerceMethods::PurchaseAddFree(product);
        return end == -1 ? -1 : (end - ServerTicks()) / Times::TicksPerDay;
    };
    EXPECT_EQ(buyWithDaysLeft(30, R"({"adFree":true,"days":7})"), 30);
    EXPECT_EQ(buyWithDaysLeft(2, R"({"adFree":true,"days":7})"), 7);
    EXPECT_EQ(buyWithDaysLeft(2, R"({"adFree":true,"days":-1})"), -1);
    EXPECT_EQ(buyWithDaysLeft(-1, R"({"adFree":true,"days":7})"), -1);
    EXPECT_TRUE(CommerceHelper::IsProductGivingAdsFree(product));
    product.config = "premium";
    EXPECT_FALSE(CommerceHelper::IsProductGivingAdsFree(product));
}

TEST_F(MoneyTest, RecentlyAwardedCardsAreStored)
{
    SetDocument("GameConfig1", R"({"boosterGraylistSize":3})"); // how many of the last cards are stored
    GameConfigMethods::Init();
    TWUserState& state = UserMethods::PlayerState();
    state.LastPurchasedBoosters = {"b_a", "b_b", "b_c"};
    CommerceProduct card;
    card.name = "b_d";
    EXPECT_TRUE(CommerceMethods::AddToPurchaseHistory(card));
    EXPECT_EQ(state.LastPurchasedBoosters, (std::vector<std::string>{"b_d", "b_a", "b_b"}));
    EXPECT_TRUE(CommerceMethods::AddToNewlyUnlocked(card));
    EXPECT_FALSE(CommerceMethods::AddToNewlyUnlocked(card)) << "a card was marked as new twice";
    card.name = "b_first_aid";
    EXPECT_FALSE(CommerceMethods::AddToNewlyUnlocked(card)) << "a start card was marked as new";
    EXPECT_EQ(state.NewlyUnlockedBoosters, std::vector<std::string>{"d"});
}

TEST_F(MoneyTest, PacksFollowTheirSelectionRules)
{
    const auto count = [](const auto& cards, RarityLevel rarity) {
        return std::ranges::count_if(cards, [&](const auto& card) { return card->rariry == rarity; });
    };
    // With a percentage above 1, every card is drawn as a common one, until the guarantees replace some.
    BoosterSelectionRules rules{.commonPercentage = 1.1f, .GuaranteedEpicBoosters = 2};
    for (int draw = 0; draw < 20; ++draw) {
        const auto cards = BoosterHelper::GetBoosterSelection(rules);
        ASSERT_EQ(cards.size(), 9u);
        EXPECT_EQ(count(cards, RarityLevel::Epic), 2);
        EXPECT_EQ(count(cards, RarityLevel::Rare), 0) << "an epic card must count as the guaranteed rare one";
        EXPECT_EQ(std::set(cards.begin(), cards.end()).size(), 9u);
    }
    rules.GuaranteedEpicBoosters = 0;
    rules.GuaranteedRareBoosters = 3;
    EXPECT_EQ(count(BoosterHelper::GetBoosterSelection(rules), RarityLevel::Rare), 3);

    // A player who owns all rare cards still gets rare ones, unless the rules prefer new cards of another rarity.
    for (const auto& booster : BoosterLoader::Instance()->GetAllBoosters())
        if (booster->rariry == RarityLevel::Rare)
            UserMethods::AddLocallyToInventory("b_" + booster->boosterInternalName);
    rules = {.commonPercentage = 0, .rarePercentage = 1.1f, .TargetNewBoosters = 9, .selectionAmount = 3};
    EXPECT_EQ(count(BoosterHelper::GetBoosterSelection(rules), RarityLevel::Rare), 3);
    rules.ScrapNewRuleIfSelectionNotPossible = false; // prefers new cards
    for (const auto& card : BoosterHelper::GetBoosterSelection(rules))
        EXPECT_FALSE(BoosterHelper::IsUserOwningBooster(card->boosterInternalName));
}

TEST_F(MoneyTest, CardsOfTheDayFollowTheWeekday)
{
    // "fre" is Friday in Swedish.
    SetDocument("ShopConfig1", R"({"days":[{"day":"Thu","common":3,"rare":1,"epic":1},{"day":"fre","common":4}]})");
    ShopConfigMethods::Init();
    RecordingDevice::Current().locale = "en_GB";
    EXPECT_EQ(ShopConfigMethods::GetTodaysCardConfig().common, 3); // the first day of 2026 is a Thursday
    player.PassHours(24);
    EXPECT_EQ(ShopConfigMethods::GetTodaysCardConfig().common, 2); // the defaults, as "Fri" isn't listed
    EXPECT_EQ(ShopConfigMethods::GetTodaysCardConfig().rare, 1);
    RecordingDevice::Current().locale = "sv_SE";
    EXPECT_EQ(ShopConfigMethods::GetTodaysCardConfig().common, 4);
}

TEST_F(MoneyTest, HigherLevelsUnlockMoreCards)
{
    const auto& loader = *BoosterLoader::Instance();
    constexpr int All = 100; // more cards than there are
    const size_t before = loader.GetRandomEpicBooster(All).size();
    const auto user = UserMethods::Player();
    user->publicClientReadState = R"({"userExperience":9000})";
    EXPECT_GT(loader.GetRandomEpicBooster(All).size(), before);
    EXPECT_EQ(loader.GetRandomBoostersUserOwns(All).size(), 3u); // the start cards
    EXPECT_TRUE(loader.IsStartBooster(loader.GetRandomBoosterFromInventory()->boosterInternalName));
}
