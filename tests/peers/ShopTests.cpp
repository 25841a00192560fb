/*
 * Checks that the backend decides by its own catalogue, books and clock what a purchase costs and
 * whether a reward is due, and that the game shows the result. Some tests send requests through
 * the game's queue, either forged or repeated by the network, and others call the game's shop
 * methods or the backend's own functions. Requests are answered while `FinishRequests` runs, so
 * the backend's balances are compared after it, and what the game shows ahead of the answer is
 * compared before it. Free products are limited by claims in the books, so the order of the claims
 * within a test matters.
 */
#include "connector/Times.h"
#include "peers/backend/BackendExecutor.h"
#include "peers/backend/FreeProducts.h"
#include "services/commerce/ShopConfigMethods.h"
#include "services/settings/CommonMethods.h"
#include "tests/support/LevelWithoutCards.h"
#include "tests/support/PlayerOfTest.h"

#include <gtest/gtest.h>

using namespace OstrelConnector;

namespace {

// The names of the currencies in requests.
constexpr const char *InCoins = "1", *InGems = "10", *InDust = "11";

// Buys as a tampered client would, which claims that the product is free and gives a million coins. Returns "bought",
// or the backend's error.
std::string TryToBuy(PlayerOfTest& player, const std::string& product, const std::string& currency = InCoins,
                     int32_t count = 0)
{
    // The name, the currency and the count are what a real client would send too. The prices and
    // the amount are the forged part, and the backend has to ignore them.
    RequestPurchase2 request;
    request.product.name = product;
    request.product.prices = {{Coins, 0}, {Gems, 0}, {Dust, 0}};
    request.product.walletAmount = {Coins, 1'000'000};
    request.currency = currency;
    request.numberOfProducts = count;
    std::string result = "bought";
    // The text stays "bought" unless an error arrives. The callback writes to a local variable, so
    // the requests have to be finished before this function returns. An error that doesn't come
    // from the backend, such as a lost connection, makes the cast throw.
    Methods::QueueExecutor()->QueueRequest(request, [&](const auto&, const std::shared_ptr<Error>& error) {
        if (error) result = dynamic_cast<const ServerError&>(*error).ServerMessage;
    });
    player.FinishRequests();
    return result;
}

// Sends each purchase, claim and sale twice, as if the first answer was lost. Expects the second answer to be the same.
class RepeatingNetwork : public HttpExecutor {
public:
    explicit RepeatingNetwork(std::shared_ptr<Backend> backend) : m_backend(std::move(backend)) {}

    std::shared_ptr<HttpResponse> Request(const std::string& url, std::string body, Headers headers) override
    {
        // Gets copies of the body and the headers, because the second request needs the same ones
        // and may then move them.
        const auto first = m_backend.Request(url, body, headers);
        if (url.find("/commerce/") == url.npos) return first;
        const auto second = m_backend.Request(url, std::move(body), std::move(headers));
        EXPECT_EQ(second->Status(), 200) << url;
        // The whole text has to match, so the backend must repeat its first answer and not work
        // out a new one, which would show other balances or an error.
        EXPECT_TRUE(second->Body() == first->Body()) << url;
        return second;
    }

private:
    BackendExecutor m_backend;
};

} // namespace

TEST(Shop, RepeatedRequestsGetTheSameAnswerAndCountOnce)
{
    PlayerOfTest player;
    Books& books = player.backend->GetPlayers().GetBooks();
    // Exactly the price of the offer. If the repeated request were charged again, it would fail
    // for lack of gems.
    books.Book(player.id, Gems, 30, "test", player.now);
    books.AddToInventory(player.id, "b_spark", 3);
    // Set before the game starts, so that the requests of this session go through it.
    player.makeNetwork = [](auto backend) { return std::make_shared<RepeatingNetwork>(std::move(backend)); };
    player.StartGame();

    QueueExecutor& queue = *Methods::QueueExecutor();
    RequestPurchase2 offer;
    offer.product.name = "StarterPack";
    offer.currency = InGems;
    offer.currencies = {Coins, Gems};
    queue.QueueRequest(offer);
    // The offer takes two requests: the purchase takes the gems, and this one opens the bundle and
    // brings its contents. The task below does both in one request.
    RequestConsumeBundleProduct opening;
    opening.productName = offer.product.name;
    queue.QueueRequest(opening);
    RequestPurchaseAndConsumeBundleProduct task;
    task.product.name = "daily_quest_short";
    task.currency = InCoins;
    task.currencies = {Coins};
    queue.QueueRequest(task);
    RequestConsumeProduct sale;
    sale.productName = "b_spark";
    sale.currency = Dust;
    queue.QueueRequest(sale);
    RequestConsumeProductBatch sales;
    // Two equal sales in one batch are two sales, unlike the same request sent twice. With the
    // single sale before, 1 + 2 = 3 cards are sold, which are all that were added.
    sales.commerceRequests = {sale, sale};
    queue.QueueRequest(sales);
    player.FinishRequests();
    EXPECT_EQ(player.GetBackendBalance(Coins), 300 + 40) << "from the offer and the task";
    EXPECT_EQ(player.GetBackendBalance(Gems), 30 - 30 + 8) << "the offer costs 30, and the task gives 8";
    EXPECT_EQ(player.GetBackendBalance(Dust), 8 + 3 * 5) << "from the task and three sold cards";
}

// The player has no money at all, so a purchase can only succeed if the backend believes the
// forged price or gives away something that isn't due.
TEST(Shop, ATamperedClientGetsNothingThatIsntDue)
{
    PlayerOfTest player;
    struct Case {
        const char* product;
        const char* currency;
        int32_t count; // 0 counts as one
        const char* answer;
    };
    // The answer shows which rule has stopped the purchase. A count of -5 would turn the price
    // into a gain, and 2000000000 refills at 15 coins each would cost 30000000000, more than 32
    // bits can hold. Both are refused for their amount, before the missing money matters.
    const Case cases[] = {
        {"b_oracle", InCoins, 0, "not_due"}, // free only as the card of an open pack
        {"b_oracle", InDust, 0, "not_enough_currency"},
        {"b_oracle", InGems, 0, "no_such_price"},
        {"b_first_aid", InCoins, 0, "not_due"}, // a start card, which everybody already has
        {"coin_pack_3", InGems, 0, "not_enough_currency"},
        {"coin_pack_3", InGems, -5, "invalid_amount"},
        {"Refill_one_energy", InCoins, 2'000'000'000, "invalid_amount"},
        {"deposit_40_coins", InCoins, 0, "not_due"},
        {"level_up_coins", InCoins, 0, "not_due"},
        {"TileBack_Crown", InCoins, 0, "not_due"},
        {"AddEnergy", InCoins, 0, "not_due"},
        {"InviteFriendsReward_1", InCoins, 0, "not_due"},
        {"TournamentReward_iron_12", InCoins, 0, "not_due"},
        {"bundle_rare_card", InCoins, 0, "not_due"},
        {"no_such_product", InCoins, 0, "entity not found"},
    };
    for (const Case& given : cases)
        EXPECT_EQ(TryToBuy(player, given.product, given.currency, given.count), given.answer) << given.product;
    // A refusal must also leave no trace in the books, neither a payment nor a gift.
    for (const int32_t currency : {Coins, Gems, Dust})
        EXPECT_EQ(player.GetBackendBalance(currency), 0) << currency;
}

TEST(Shop, GivesTournamentPrizesOnlyForWins)
{
    PlayerOfTest player;
    // Reports the results of matches directly to the backend, so that no match has to be played.
    const RewardFunction reward = MakeRewardFunction(*player.backend);
    const auto win = [&](int matches, double secondsEach) {
        for (int match = 0; match < matches; ++match) {
            EndStateForPlayerProtoT end;
            end.Status = PlayerEndGameStatusProto::Won;
            reward({player.id, {{"doNotGiveWinRewardCoins", "true"}}}, end); // as in tournaments
            player.PassSeconds(secondsEach);
        }
    };
    const auto claim = [&](const char* prize) { return TryToBuy(player, prize); };
    win(12, /*secondsEach=*/1); // counts as one win, since the others come too soon after it
    EXPECT_EQ(claim("deposit_800_coins_wood"), "not_due") << "twelve wins in as many seconds have counted";
    win(11, /*secondsEach=*/60); // twelve wins count now
    // Claiming the yearly prize doesn't use up the wins, as the prize for the entry is still given
    // after it.
    EXPECT_EQ(claim("bundle_rare_card"), "bought") << "the yearly prize for nine wins wasn't given";
    EXPECT_EQ(claim("deposit_800_coins_wood"), "bought") << "the first entry is free, and its prize wasn't given";

    ASSERT_EQ(TryToBuy(player, "TournamentEntry_wood"), "bought");
    // The twelve wins belong to the entry whose prize was just given. The new entry starts with
    // none, so even a small prize has to wait for new wins.
    EXPECT_EQ(claim("deposit_50_coins_wood"), "not_due") << "wins counted for a second prize";
    win(2, /*secondsEach=*/60); // for which the prize is 50 coins
    EXPECT_EQ(claim("deposit_50_coins_wood"), "bought");
    // Two wins were enough for a prize of 50 coins, but that prize has closed the entry, so a
    // smaller one can't be taken as well.
    EXPECT_EQ(claim("deposit_20_coins_wood"), "not_due") << "one entry gave two prizes";
    EXPECT_EQ(claim("bundle_rare_card"), "not_due") << "a yearly prize was given twice";
}

TEST(Shop, GivesFreeProductsOnlyWhenTheyAreDue)
{
    PlayerOfTest player;
    // Levels that unlock cards, such as level 2, give no coins. The first other level does, once.
    const GameConfig game = player.backend->GetConfiguration()->game;
    // Adds up the experience of the levels below the wanted one, which is just enough to reach it.
    // If that were level 3, the sum would be that of levels 1 and 2.
    TWPublicUserState state;
    for (const LevelConfig& level : *game.levels)
        if (level.level < LevelWithoutCards(game)) state.userExperience += level.deltaXP;
    // Written straight into the player's document, from which the backend learns the level. No
    // match is needed for it.
    player.backend->GetPlayers().WriteDocument(player.id, Players::PublicReadDocument, WriteJson(state));
    EXPECT_EQ(TryToBuy(player, "level_up_coins"), "bought");
    EXPECT_EQ(TryToBuy(player, "level_up_coins"), "not_due");
    EXPECT_EQ(player.GetBackendBalance(Coins), 100);

    // One friend was invited, whose id is 4711.
    player.backend->GetPlayers().GetBooks().Claim(player.id, InvitedFriendsRule, "4711", player.now);
    // One friend is too few for the second reward and enough for the first. The refused attempt
    // comes first, to show that it doesn't spoil the valid one.
    EXPECT_EQ(TryToBuy(player, "InviteFriendsReward_2"), "not_due");
    EXPECT_EQ(TryToBuy(player, "InviteFriendsReward_1"), "bought");
    EXPECT_EQ(TryToBuy(player, "InviteFriendsReward_1"), "not_due");

    // Measures a claim by the gems it brings, since claiming through the game returns no answer
    // here. The requests have to be finished before the second balance is read. A refused claim
    // gives 0.
    const auto claim = [&](const char* task) {
        const int64_t before = player.GetBackendBalance(Gems);
        player.Claim(task);
        player.FinishRequests();
        return player.GetBackendBalance(Gems) - before;
    };
    EXPECT_EQ(claim("quest_tutorial_gems"), 60);
    EXPECT_EQ(claim("quest_tutorial_gems"), 0);
    EXPECT_EQ(claim("daily_quest_short"), 8);
    // The refused claim after 7 hours must not start the wait anew: one hour later, 8 hours after
    // the last paid one, the task is due again.
    player.PassHours(7); // the next task comes after 8 hours
    EXPECT_EQ(claim("daily_quest_short"), 0);
    player.PassHours(1);
    EXPECT_EQ(claim("daily_quest_short"), 8);

    player.now = 1'774'000'000'000; // in March 2026, when the gift for spring is given
    player.StartGame();
    EXPECT_EQ(TryToBuy(player, "deposit_10_gems_spring"), "bought");
    EXPECT_EQ(TryToBuy(player, "deposit_10_gems_spring"), "not_due");
    EXPECT_EQ(TryToBuy(player, "deposit_10_gems_summer"), "not_due");
}

TEST(Shop, RewardsTasksAsTheSettingsSay)
{
    PlayerOfTest player;
    Configuration configuration(/*year=*/2027);
    // Calls the backend's function directly, with a configuration that this test may change and a
    // time that it chooses. Only the books are those of the running backend, and they remember the
    // claims from one call to the next.
    const auto isPaid = [&](const char* product, int64_t now) {
        return ClaimFreeProduct({.configuration = configuration,
                                 .books = player.backend->GetPlayers().GetBooks(),
                                 .player = player.id,
                                 .now = now},
                                *configuration.catalogue->Find(product));
    };
    configuration.game.overrideDaily = true;                                 // tasks end at midnight
    configuration.products.shortDailyQuestRewardProduct = "no_such_product"; // "daily_quest_short" then takes its place
    // Times count from the start of 1970 in UTC, so a whole number of days is a midnight.
    const int64_t midnight = 20'000 * Times::MillisecondsPerDay;
    // Paid a minute before midnight, refused a millisecond before it, and paid again at midnight.
    // So it is the change of the day that counts here, and not the time since the last claim.
    EXPECT_TRUE(isPaid("daily_quest_short", midnight - Times::MillisecondsPerMinute))
        << "the catalogue's first product for tasks isn't used in place of an unknown one";
    EXPECT_FALSE(isPaid("daily_quest_short", midnight - 1));
    EXPECT_TRUE(isPaid("daily_quest_short", midnight));
    // The two tasks are counted separately: the short one was already paid at this same moment,
    // and the long one is still due.
    EXPECT_TRUE(isPaid("quest_pack", midnight));
    EXPECT_FALSE(isPaid("quest_pack", midnight + Times::MillisecondsPerDay - 1));

    // Without a product of its own, the long task falls back to the same one as the short task. On
    // the next day both are open again, so two claims are paid, and the third finds nothing left.
    configuration.products.longDailyQuestRewardProduct.reset(); // now both tasks give the same product
    const int64_t nextDay = midnight + Times::MillisecondsPerDay;
    for (const bool isDue : {true, true, false})
        EXPECT_EQ(isPaid("daily_quest_short", nextDay), isDue)
            << "the product isn't given exactly twice, once for each task";
}

TEST(Shop, BuysCardsBackAndSellsAnOfferOnce)
{
    PlayerOfTest player;
    Books& books = player.backend->GetPlayers().GetBooks();
    books.AddToInventory(player.id, "b_spark", 4);
    books.Book(player.id, Gems, 60, "test", player.now);
    player.StartGame();

    RequestConsumeProduct threeSparks, startCard;
    threeSparks.productName = "b_spark";
    threeSparks.numberOfProducts = 3;
    threeSparks.currency = startCard.currency = Dust;
    startCard.productName = "b_first_aid"; // can't be sold
    std::vector<std::string> unsold;
    CommerceMethods::ConsumeProductBatch({threeSparks, startCard}, [&](const auto& reply, const auto&) {
        unsold = reply->unsuccessfulCommerceRequests;
    });
    // Checked before the requests are finished: 4 - 3 = 1 card is left in the game, and 3 times 5
    // dust has already been added.
    EXPECT_EQ(BoosterHelper::GetBoosterItemFromInventory(*Booster::Load("spark"))->count, 1)
        << "the game waits for the backend before it shows the sale";
    EXPECT_EQ(CommerceMethods::AvailableDust(), 15);
    player.FinishRequests();
    // A batch isn't refused as a whole. The sparks are sold, and only the start card comes back as
    // unsold.
    EXPECT_EQ(unsold, std::vector<std::string>{"b_first_aid"});
    EXPECT_EQ(player.GetBackendBalance(Dust), 15);
    EXPECT_EQ(books.CountOwned(player.id, "b_spark"), 1);
    EXPECT_EQ(books.CountOwned(player.id, "b_first_aid"), 1);

    books.AddToInventory(player.id, "b_spark", 3);
    // The game has to load the 4 cards before 3 of them disappear from the backend. From then on
    // it shows 4 while the backend has 1, so the sale looks possible to the game and fails in the
    // backend.
    player.StartGame();
    books.AddToInventory(player.id, "b_spark", -3); // sold on another device
    CommerceMethods::ConsumeProductBatch(
        {threeSparks}, [&](const auto& reply, const auto&) { unsold = reply->unsuccessfulCommerceRequests; });
    EXPECT_EQ(CommerceMethods::AvailableDust(), 30) << "the game waits for the backend before it shows the sale";
    player.FinishRequests();
    EXPECT_EQ(unsold, std::vector<std::string>{"b_spark"});
    // The 15 dust that was shown early is taken back, and the 15 of the first sale stays.
    EXPECT_EQ(CommerceMethods::AvailableDust(), 15) << "the game still shows the money of a sale that has failed";

    books.Book(player.id, Gems, 60, "test", player.now); // now 120, enough for four offers
    // Three offers would cost 90 of the 120 gems, so the refusal comes from the rule of one offer
    // per player, and not from missing money.
    EXPECT_EQ(TryToBuy(player, "StarterPack", InGems, /*count=*/3), "already_owned") << "an offer was sold three times";
    books.Book(player.id, Gems, -60, "test", player.now); // enough for two offers is left
    // With 60 gems, both attempts could be paid at 30 each. That 30 are left shows that only one
    // was.
    for (int attempt = 0; attempt < 2; ++attempt) {
        player.Claim("StarterPack");
        player.FinishRequests();
    }
    EXPECT_EQ(player.GetBackendBalance(Gems), 30) << "an offer was sold twice, or not at all";
    EXPECT_EQ(CommerceMethods::AvailableCoins(), 300);
    EXPECT_TRUE(UserMethods::PlayerState().HasUserUnlimitedEnergy());
    EXPECT_EQ(UserMethods::PlayerState().NewlyUnlockedBoosters, std::vector<std::string>{"mirror"});
    EXPECT_FALSE(CommerceHelper::ShouldShowStarterPack(*CommerceMethods::GetProductWithName("StarterPack")));
}

// The daily offers name their weekday, which the device looks for in the player's language.
TEST(Shop, OffersOneEpicCardAWeekInEveryLanguage)
{
    PlayerOfTest player;
    for (const char* locale : {"en_GB", "sv_SE", "fr_CA", "de_AT", "it_IT", "es_MX", "pl_PL", "ja_JP"}) {
        // The device and the queue each have a locale of their own. Both have to change before the
        // settings are loaded again, or the names of the weekdays would not be in the language
        // that the device looks for.
        RecordingDevice::Current().locale = locale;
        Methods::QueueExecutor()->Locale = locale;
        CommonMethods::InitOnLogin();
        player.FinishRequests();
        int epics = 0;
        // Seven steps of 24 hours meet each weekday once, on whichever day they begin. If the name
        // of the weekday weren't recognized in a language, the count could be 0 or 7 instead of 1.
        for (int day = 0; day < 7; ++day) {
            epics += ShopConfigMethods::GetTodaysCardConfig().epic;
            player.PassHours(24);
        }
        EXPECT_EQ(epics, 1) << locale;
    }
}

TEST(Shop, HasEveryProductThatTheSettingsName)
{
    PlayerOfTest player;
    const Configuration& configuration = *player.backend->GetConfiguration();
    // An empty name passes, as it stands for no product. Any other has to be in the catalogue and
    // have at least one price, even if it is free.
    const auto expectKnown = [&](const std::string& name) {
        const auto product = configuration.catalogue->Find(name);
        EXPECT_TRUE(name.empty() || (product && !product->prices.empty())) << name;
    };
    // A product that isn't a bundle gets an empty configuration here, and so adds no names.
    for (const auto& product : configuration.catalogue->GetProducts())
        for (const auto& entry : product->bundleConfig.value_or(CommerceBundleConfig()).bundleEntries)
            expectKnown(entry.productName);
    for (const auto& tournament : configuration.tournaments.tournaments)
        for (const auto& tier : tournament.tournamentTiers) {
            expectKnown(tier.entryFeeProduct);
            // One prize for each possible number of wins, including none. A tournament with at
            // most 12 wins needs 13 of them.
            EXPECT_EQ(std::ssize(*tier.rewardProducts), tournament.maxWins + 1) << tier.id;
            // Each of these lists may be missing, which counts as an empty one.
            for (const auto* names : {&tier.rewardProducts, &tier.oneTimeProducts, &tournament.overallOneTimeRewards})
                for (const std::string& name : names->value_or(std::vector<std::string>()))
                    expectKnown(name);
        }
    for (const OneTimeGift& gift : configuration.gifts.gifts)
        expectKnown(*gift.giftProductKey);
    for (const char* name : {"Refill_one_energy", "Refill_all_energy", "Refill_all_energy_part", "StarterPack",
                             "Unlimited_energy_small", "Unlimited_energy_big", "quest_pack", "daily_quest_short"})
        expectKnown(name);
}
