/*
 * Buys in the shop as a player would, by taps, and compares three things that can drift apart: the
 * view on top, the balances and the amount that the top bar shows. Many tests disturb the purchase
 * between the tap and the answer, with a lost or late answer, a refusal, the back key or a change
 * of the player's state, because the game shows a purchase before the backend has confirmed it.
 * Others move the clock or the end of the day to see the offers change. Each test creates its own
 * shopper, and expected balances are written as changes from the starting amounts.
 */
#include "menus/BoosterMenuCard.h"
#include "platform/objects/Scenes.h"
#include "platform/text/Dates.h"
#include "services/boosters/Booster.h"
#include "services/commerce/EnergyMethods.h"
#include "shop/ProductInfoPopup.h"
#include "shop/StarterPackCell.h"
#include "tests/shop/ShopperOfTest.h"
#include "ui/alerts/Alert.h"

namespace {

constexpr int Coins = ShopperOfTest::Coins, Gems = ShopperOfTest::Gems, Dust = ShopperOfTest::Dust;
constexpr int StartCoins = ShopperOfTest::DefaultCoins, StartGems = ShopperOfTest::DefaultGems;
constexpr int StarterPackPrice = 30;  // in gems
constexpr int StarterPackCoins = 300; // that the starter pack contains

// The text in the top bar, not a balance. While a purchase is pending, it already shows the coins
// without the price.
std::string ShownCoins() { return MenuOfTest::Text("menu/top/bars/coins/amount"); }

} // namespace

TEST(Shop, SellsEachProductOnceEvenIfAnswersAreLost)
{
    struct Case {
        const char* product;
        int64_t coins, gems; // the changes of the balances
        int energy;          // after the purchase: 18 as before, or a full bar of 25
    };
    // The order matters. The bar is refilled before the energy becomes unlimited, because the shop
    // sells no energy after that.
    const Case cases[] = {
        {"gem_pack_1", -250, 10, 18},
        {"coin_pack_2", 550, -50, 18},
        {"Refill_all_energy", -60, 0, 25},
        {"Unlimited_energy_small", 0, -30, 25},
    };
    // In the second round the answers get lost, so the game has to ask again without paying twice.
    for (const bool losesAnswers : {false, true}) {
        ShopperOfTest menu;
        menu.network->losesAnswers = losesAnswers;
        menu.OpenPage(menu.ShopPage);
        // The balances expected so far. They grow from case to case, since all products are bought
        // by the same player.
        int64_t coins = StartCoins, gems = StartGems;
        for (const Case& given : cases) {
            SCOPED_TRACE(given.product);
            menu.TapProduct(given.product);
            ASSERT_EQ(menu.View(), "product_info_popup");
            menu.Tap("product_info_popup/buy", 0.1);
            menu.Tap("product_info_popup/buy", 10); // the second click must not buy again
            EXPECT_EQ(menu.View(), "shop");
            // The comparison also updates the total for the next case. The coins go down by 250,
            // up by 550 and down by 60, so after the third product they are 240 above the start.
            EXPECT_EQ(menu.GetBalance(Coins), coins += given.coins);
            EXPECT_EQ(menu.GetBalance(Gems), gems += given.gems);
            EXPECT_EQ(ShownCoins(), std::to_string(coins));
            EXPECT_EQ(UserMethods::PlayerState().currentEnergy, given.energy);
        }
        menu.TapProduct("Refill_all_energy");
        EXPECT_EQ(menu.View(), "alert") << "energy is for sale although it is unlimited";
        EXPECT_TRUE(UserMethods::PlayerState().HasUserUnlimitedEnergy());
    }
}

TEST(Shop, LeadsToTheCoinsIfThePlayerHasTooFew)
{
    // 40 coins are too few for the 250 that the gem pack costs, while the gems suffice for the
    // coin pack later on.
    ShopperOfTest menu({{Coins, 40}, {Gems, 100}});
    menu.OpenPage(menu.ShopPage);
    menu.TapProduct("gem_pack_1");
    menu.Tap("product_info_popup/buy", 1);
    ASSERT_EQ(menu.View(), "out_of_currency_popup");
    menu.Tap("out_of_currency_popup/shop", 2);
    EXPECT_EQ(menu.View(), "shop");
    menu.TapProduct("coin_pack_1");
    menu.Tap("product_info_popup/buy", 4);
    EXPECT_EQ(ShownCoins(), "140"); // the 40 from before and 100 new ones
}

TEST(Shop, TakesEnergyBackIfTheBackendRefusesThePurchase)
{
    ShopperOfTest menu;
    menu.OpenPage(menu.ShopPage);
    // Less than the 60 coins that the refill costs. Booking `CoinsLeft - StartCoins` brings the
    // balance in the books to exactly 5.
    constexpr int CoinsLeft = 5;
    // Another device has spent the coins, which this one doesn't know.
    menu.GetBooks().Book(UserMethods::Player()->userId, Coins, CoinsLeft - StartCoins, "test", /*now=*/0);
    // The game still believes in the old balance and lets the purchase begin, so the refusal can
    // come only from the backend.
    menu.TapProduct("Refill_all_energy");
    menu.Tap("product_info_popup/buy", 6);
    EXPECT_EQ(menu.View(), "out_of_currency_popup");
    // The refill has to be undone exactly: from 25 back to 18, not to an empty bar.
    EXPECT_EQ(UserMethods::PlayerState().currentEnergy, 18) << "the player has kept the energy, or lost more";
    EXPECT_EQ(menu.GetBalance(Coins), CoinsLeft);
    EXPECT_EQ(ShownCoins(), std::to_string(CoinsLeft));
}

TEST(Shop, SellsNoEnergyToAPlayerWhoHasEnoughMeanwhile)
{
    // Dates the last gift of energy back by a day, so that energy is due as soon as the game
    // counts it again.
    const auto refillOverTime = [] {
        TWUserState& state = UserMethods::PlayerState();
        state.lastEnergyGivenTimestamp = CommonHelper::GetCurrentServerTicks() - Times::TicksPerDay;
    };
    // Calls the method behind the shop directly. It takes no payment here, so the balances must
    // stay at their starting amounts.
    const auto makeUnlimited = [] {
        CommerceMethods::PurchaseUnlimitedEnergy(*CommerceMethods::GetProductWithName("Unlimited_energy_big"));
    };
    struct Case {
        const char* product;
        std::function<void()> giveEnergy;
    };
    for (const Case& given : {Case{"Refill_all_energy", refillOverTime},
                              {"Refill_all_energy", makeUnlimited},
                              {"Unlimited_energy_small", makeUnlimited}}) {
        ShopperOfTest menu;
        menu.OpenPage(menu.ShopPage);
        menu.TapProduct(given.product);
        // The popup has to be open before the energy is given, as the shop wouldn't open it for a
        // player with unlimited energy.
        ASSERT_EQ(menu.View(), "product_info_popup");
        given.giveEnergy();
        menu.Tap("product_info_popup/buy", 1);
        EXPECT_EQ(menu.View(), "shop");
        EXPECT_EQ(menu.GetBalance(Coins), StartCoins);
        EXPECT_EQ(menu.GetBalance(Gems), StartGems);
    }
}

TEST(Shop, ShowsAnAlertIfTheBackendNoLongerSellsAProduct)
{
    ShopperOfTest menu;
    menu.OpenPage(menu.ShopPage);
    // A copy, so that the product in the game's own list stays as it is.
    auto withdrawn = std::make_shared<CommerceProduct>(*CommerceMethods::GetProductWithName("coin_pack_1"));
    withdrawn->productId = 0;
    withdrawn->name = "coin_pack_of_yesterday";
    auto& popup = *MenuOfTest::Find("product_info_popup").GetComponent<ProductInfoPopup>();
    // No cell of the shop offers this product, so the popup is filled and pushed by hand.
    popup.SetupView(withdrawn, StoreCellType::CoinPack);
    NavigationManager::Instance()->Push(popup.GetViewController());
    menu.world.Run(1);
    menu.Tap("product_info_popup/buy", 3);
    EXPECT_EQ(menu.View(), "alert");
    Screen::Save("shop_refuses");
    // The gems that were meant for the pack must be free again after the refusal.
    EXPECT_EQ(CommerceMethods::AvailableGems(), StartGems);
    Touch::PressBack();
    menu.world.Run(1);
    // The alert lay above the popup, which is still open and must accept another try.
    menu.Tap("product_info_popup/buy", 3);
    EXPECT_EQ(menu.View(), "alert") << "the buy button does nothing after a refusal";
}

TEST(Shop, CanBeUsedWhileAnAnswerIsLate)
{
    ShopperOfTest menu;
    menu.OpenPage(menu.ShopPage);
    // Broken before the first tap, so both purchases below stay pending until the network is
    // repaired.
    menu.network->isBroken = true;
    menu.TapProduct("gem_pack_1");
    menu.Tap("product_info_popup/buy", 20);
    // The bar shows the price as spent, although no answer has come. The 10 gems, however, aren't
    // there yet.
    EXPECT_EQ(ShownCoins(), "1000") << "the price of 250 coins wasn't taken at once";
    Touch::PressBack();
    menu.world.Run(1);
    menu.TapStarterPack(20); // the spinner that blocks the shop closes after 10 seconds
    EXPECT_EQ(menu.View(), "shop");
    menu.TapProduct("gem_pack_2");
    menu.Tap("product_info_popup/buy", 1);
    EXPECT_EQ(menu.View(), "out_of_currency_popup") << "the coins of a pending purchase must not be spent again";
    // The first press closes the popup about the coins, the second the product below it.
    Touch::PressBack();
    menu.world.Run(1);
    Touch::PressBack();
    menu.network->isBroken = false;
    menu.world.Run(120); // until the game has sent both purchases again
    // Both purchases count once: 250 coins are paid and 300 received, which makes 50 more than at
    // the start. Of the gems, 10 are received and 30 paid, which makes 20 fewer.
    EXPECT_EQ(menu.GetBalance(Coins), StartCoins - 250 + StarterPackCoins);
    EXPECT_EQ(menu.GetBalance(Gems), StartGems + 10 - StarterPackPrice);
    // Equal to the balance, so no finished purchase still holds back gems.
    EXPECT_EQ(CommerceMethods::AvailableGems(), StartGems + 10 - StarterPackPrice);
}

TEST(Shop, SellsTheStarterPackOnceAndShowsItsItems)
{
    ShopperOfTest menu;
    // The tab advertises the offer only until the player has opened the shop.
    EXPECT_TRUE(MenuOfTest::Find("menu/tabs/shop/offer/content").IsActive());
    menu.OpenPage(menu.ShopPage);
    EXPECT_FALSE(MenuOfTest::Find("menu/tabs/shop/offer/content").IsActive());
    // Fetched while the pack is still for sale. The cell is only hidden later, so the reference
    // can be asked at the end.
    auto& offer = *MenuOfTest::Find("menu/pages/shop/list").GetComponentInChildren<StarterPackCell>();
    menu.TapStarterPack(3, "body/title");
    EXPECT_EQ(ShownCoins(), std::to_string(StartCoins)) << "a tap beside the button has bought the starter pack";
    menu.TapStarterPack(0.1);
    menu.TapStarterPack(0); // must not buy it again
    // The new coins appear with the answer. Waiting for just this moment lets the next tap open
    // another view before the pack's items are shown.
    ASSERT_TRUE(menu.world.RunUntil([] { return ShownCoins() != std::to_string(StartCoins); }));
    menu.TapProduct("booster_pack_premium_picker", 3);
    EXPECT_EQ(menu.View(), "pack_open") << "an item of the starter pack was shown above another view";
    // Closing this view lets the items appear one after the other.
    Touch::PressBack();
    // Taps once a second, because a tap that comes before the card is turned over doesn't close
    // the view. The next second then tries again.
    for (int second = 0; second < 20; ++second) {
        menu.world.Run(1);
        if (menu.View() == "card_reveal_popup") Touch::Tap(0, -500); // closes the view once the card is turned over
    }
    EXPECT_EQ(menu.View(), "shop");
    EXPECT_FALSE(offer.GetObject().IsActive());
    EXPECT_EQ(menu.GetBalance(Gems), StartGems - StarterPackPrice);
    EXPECT_EQ(ShownCoins(), std::to_string(StartCoins + StarterPackCoins));
    // The card is one of the pack's items. Owning it once shows that the second tap bought
    // nothing.
    EXPECT_EQ(menu.GetBooks().CountOwned(UserMethods::Player()->userId, "b_mirror"), 1);
    EXPECT_TRUE(UserMethods::PlayerState().HasUserUnlimitedEnergy());
}

TEST(Shop, StaysOpenIfTheBackKeyIsPressedBetweenTheStarterPacksPopups)
{
    ShopperOfTest menu;
    menu.OpenPage(menu.ShopPage);
    auto& offer = *MenuOfTest::Find("menu/pages/shop/list").GetComponentInChildren<StarterPackCell>();
    menu.TapStarterPack(1);
    // Presses the key every 0.7 seconds until the pack is gone, so that presses can also fall into
    // the gaps between two popups. With at most 60 presses, the loop ends after about 42 seconds.
    for (int press = 0; offer.GetObject().IsActive(); ++press) {
        ASSERT_LT(press, 60) << "the starter pack never disappears";
        Touch::PressBack();
        menu.world.Run(0.7);
    }
    EXPECT_FALSE(menu.world.WantsToQuit()) << "the back key has closed the game between two popups";
    EXPECT_EQ(menu.View(), "shop");
    Touch::PressBack();
    menu.world.Run(1);
    EXPECT_TRUE(menu.world.WantsToQuit()) << "the back key must close the game again afterwards";
}

TEST(Shop, RemovesTheStarterPackWhenItsTimeIsUp)
{
    ShopperOfTest menu;
    menu.OpenPage(menu.ShopPage);
    auto& offer = *MenuOfTest::Find("menu/pages/shop/list").GetComponentInChildren<StarterPackCell>();
    // The state keeps this time in ticks, while the server's time is in milliseconds, so the end
    // has to be converted.
    UserMethods::PlayerState().StarterBundleEndsTimestamp =
        Times::TicksFromUnix(CommonHelper::GetCurrentServerTime() + 90'000); // in 90 seconds
    // Looks once before the end and once after it: 61 seconds, then 61 + 31 = 92. The cell may
    // therefore outlive the offer by 2 seconds at most.
    menu.world.Run(61);
    EXPECT_TRUE(offer.GetObject().IsActive());
    menu.world.Run(31);
    EXPECT_FALSE(offer.GetObject().IsActive());
}

TEST(Shop, SellsNewCardsAfterMidnight)
{
    // Returns a copy, so `today` keeps the old cards when the state gets new ones.
    const auto cards = [] { return *UserMethods::PlayerState().DailyCardsInShop; };
    ShopperOfTest menu;
    menu.OpenPage(menu.ShopPage);
    const auto today = cards();
    EXPECT_EQ(today.size(), 3);
    // Leaving the page and coming back must not draw other cards on the same day.
    menu.OpenPage(menu.CardsPage);
    menu.OpenPage(menu.ShopPage);
    EXPECT_EQ(cards(), today);

    menu.TapProduct("b_" + today.front());
    ASSERT_EQ(menu.View(), "card_reveal_popup");
    menu.Tap("card_reveal_popup/offer/buy", 4);
    EXPECT_EQ(menu.GetBalance(Dust), ShopperOfTest::DefaultDust - 25); // the price of a common card
    EXPECT_EQ(menu.GetBooks().CountOwned(UserMethods::Player()->userId, "b_" + today.front()), 1);
    // Looks at all daily cards, since the purchase must mark the bought one and leave the others
    // for sale.
    for (const StoreCell* cell : MenuOfTest::Find("menu/pages/shop/list").GetComponentsInChildren<StoreCell>())
        if (cell->GetCellType() == StoreCellType::DailyCard) {
            const bool isBought = cell->GetProduct()->name == "b_" + today.front();
            EXPECT_EQ(cell->GetObject().Find("owned")->IsActiveSelf(), isBought);
            EXPECT_EQ(cell->GetObject().Find("button")->IsActiveSelf(), !isBought);
        }
    Touch::PressBack();
    menu.world.Run(2);
    Screen::Save("shop_card_owned");

    // The shop's day ends at midnight in local time, so the server's time is shifted to local time
    // before the 30 seconds are added.
    TWUserState& state = UserMethods::PlayerState();
    // In 30 seconds it is midnight for the shop.
    state.DailyCardsTimestampEnd = Times::TicksFromUnix(
        CommonHelper::TimestampInMilliSecondsLocalTime(CommonHelper::GetCurrentServerTime()) + 30'000);
    // The list has just one card, and an unknown one. Finding three cards later proves that the
    // shop has drawn anew and didn't stumble over the name.
    state.DailyCardsInShop = {{"no_longer_known"}}; // as if an earlier version of the game had drawn them
    menu.world.Run(100);                            // past midnight
    EXPECT_EQ(cards().size(), 3);
}

// Beginners, who haven't unlocked an epic card yet, get a common one instead.
TEST(Shop, SellsAnEpicCardOnSaturdays)
{
    // Finds the daily cards of one rarity. The type is checked first, so only cells with a daily
    // card are asked for their booster.
    const auto cards = [](RarityLevel rarity) {
        auto cells = MenuOfTest::Find("menu/pages/shop/list").GetComponentsInChildren<StoreCell>();
        std::erase_if(cells, [rarity](const StoreCell* cell) {
            return cell->GetCellType() != StoreCellType::DailyCard || cell->GetBooster()->rariry != rarity;
        });
        return cells;
    };
    // Uses the local time, like the end of the shop's day.
    const auto isSaturday = [] {
        const int64_t now = CommonHelper::GetCurrentServerTime();
        return ShortWeekday(CommonHelper::TimestampInMilliSecondsLocalTime(now), "en") == "Sat";
    };
    for (const bool isBeginner : {true, false}) {
        // Enough for one epic card, with 10 dust left over.
        constexpr int StartDust = 310, EpicPrice = 300;
        constexpr int LastBeginnersLevel = 6;
        ShopperOfTest menu({{Coins, StartCoins}, {Gems, StartGems}, {Dust, StartDust}});
        // The two rounds lie on either side of the limit: level 6 gets no epic card, level 7 does.
        const int level = isBeginner ? LastBeginnersLevel : LastBeginnersLevel + 1;
        // The level follows from the experience, so the least experience of that level is enough.
        // It has to be set before the shop opens and draws its cards.
        UserMethods::Player()->publicClientReadState =
            WriteJson(TWPublicUserState{.userExperience = GameConfigMethods::GetLevelConfigForLevel(level).minXp});
        menu.OpenPage(menu.ShopPage);
        // Seven days in a row contain one Saturday, whatever the day on which the test starts. So
        // the dust has to pay for just one epic card.
        for (int day = 0; day < 7; ++day) {
            const bool hasEpic = !isBeginner && isSaturday();
            // There are three cards on each day: one of each rarity if there is an epic one,
            // otherwise two common ones and a rare one.
            EXPECT_EQ(cards(RarityLevel::Common).size(), hasEpic ? 1 : 2);
            EXPECT_EQ(cards(RarityLevel::Rare).size(), 1);
            // Stops the test if the number is wrong, because `front()` below needs a card. The
            // flag counts as 1 or 0 here.
            ASSERT_EQ(cards(RarityLevel::Epic).size(), hasEpic);
            if (hasEpic) {
                const std::string card = cards(RarityLevel::Epic).front()->GetProduct()->name;
                menu.TapProduct(card);
                menu.Tap("card_reveal_popup/offer/buy", 8);
                EXPECT_EQ(menu.GetBalance(Dust), StartDust - EpicPrice);
                EXPECT_EQ(menu.GetBooks().CountOwned(UserMethods::Player()->userId, card), 1);
                Touch::PressBack();
                menu.world.Run(2);
                Screen::Save("shop_epic_card_owned");
            }
            // Skips the day in a single step. The 2 seconds after it give the shop time to show
            // the new cards.
            menu.world.Step(24 * 3600); // to the next day
            menu.world.Run(2);
        }
    }
}

TEST(Shop, ShowsNoEmptyCellsOnDaysWithFewerCards)
{
    ShopperOfTest menu;
    menu.OpenPage(menu.ShopPage);
    // First fewer cards than before, then more again, so cells have to disappear and come back.
    for (const std::vector<std::string>& cards : {std::vector<std::string>{"muse", "twin", "boulder", "sunrise"},
                                                  {"muse", "twin"},
                                                  {"muse", "twin", "sunrise"}}) {
        // The list is exchanged while another page is open, so the shop has to take it up when it
        // opens again.
        menu.OpenPage(menu.CardsPage);
        UserMethods::PlayerState().DailyCardsInShop = cards;
        menu.OpenPage(menu.ShopPage);
        std::vector<std::string> shown;
        for (const StoreCell* cell : MenuOfTest::Find("menu/pages/shop/list").GetComponentsInChildren<StoreCell>())
            if (cell->GetCellType() == StoreCellType::DailyCard)
                shown.push_back(cell->GetBooster()->boosterInternalName);
        // Compares the order, too. A cell that is left over from the longer list would show up as
        // an additional name.
        EXPECT_EQ(shown, cards);
        Screen::Save("shop_" + std::to_string(cards.size()) + "_cards");
    }
}

// A pending purchase of unlimited energy also blocks the other one: the shop sells no energy while it is unlimited.
TEST(Shop, SellsNothingTwiceWhileAPurchaseIsPending)
{
    struct Case {
        const char *product, *again; // `again` can't be bought while the purchase of `product` is pending
        int64_t coins, gems;         // the changes of the balances
    };
    const Case cases[] = {
        {"gem_pack_1", "gem_pack_1", -250, 10},
        {"coin_pack_1", "coin_pack_1", 100, -10},
        {"Unlimited_energy_small", "Unlimited_energy_big", 0, -30},
    };
    ShopperOfTest menu;
    menu.OpenPage(menu.ShopPage);
    int64_t coins = StartCoins, gems = StartGems;
    for (const Case& given : cases) {
        SCOPED_TRACE(given.product);
        // The first answer takes far longer than the steps up to the second tap, which therefore
        // meets a pending purchase.
        menu.network->delay = 6;
        menu.TapProduct(given.product);
        menu.Tap("product_info_popup/buy", 0.3);
        Touch::PressBack();
        menu.world.Run(1);
        menu.TapProduct(given.again);
        menu.Tap("product_info_popup/buy", 0.3);
        // The popup neither buys nor closes, but waits for the first purchase.
        EXPECT_EQ(menu.View(), "product_info_popup");
        Screen::Save("shop_product_awaited");
        // No further delay is needed. The 30 seconds give the pending answer time to arrive, after
        // which the popup must close by itself.
        menu.network->delay = 0;
        menu.world.Run(30);
        EXPECT_EQ(menu.View(), "shop");
        // As the balances run on from case to case, a purchase that was made twice would be
        // noticed here at once.
        EXPECT_EQ(menu.GetBalance(Coins), coins += given.coins);
        EXPECT_EQ(menu.GetBalance(Gems), gems += given.gems);
    }
}

TEST(Shop, KeepsTheDailyCardsWhileThePlayerLooksAtOne)
{
    ShopperOfTest menu;
    menu.OpenPage(menu.ShopPage);
    const std::string offered = UserMethods::PlayerState().DailyCardsInShop->front();
    const auto setTimeUntilMidnight = [](int64_t milliseconds) {
        UserMethods::PlayerState().DailyCardsTimestampEnd = Times::TicksFromUnix(
            CommonHelper::TimestampInMilliSecondsLocalTime(CommonHelper::GetCurrentServerTime()) + milliseconds);
    };
    menu.TapProduct("b_" + offered);
    ASSERT_EQ(menu.View(), "card_reveal_popup");
    // Any card will do as a first value, so that the pointer is never empty.
    const auto* shownCard = Scenes::FindComponents<BoosterMenuCard>().back(); // replaced by the loop
    for (const BoosterMenuCard* card : Scenes::FindComponents<BoosterMenuCard>())
        if (card->GetObject().GetLayer() == "_MainPopup") shownCard = card; // it has flown into the view
    // Midnight comes after 10 of the 100 seconds, so the shop has time to notice it while the card
    // is open.
    setTimeUntilMidnight(10'000);
    menu.world.Run(100); // past midnight
    // Reads the card through the old pointer: the view must still show the same card, not one of
    // the new day.
    EXPECT_EQ(shownCard->GetBooster()->boosterInternalName, offered);
    EXPECT_EQ(UserMethods::PlayerState().DailyCardsInShop->front(), offered);
    // Closing the view allows the shop to draw new cards, which moves the end of the day into the
    // future.
    Touch::PressBack();
    menu.world.Run(70); // the shop looks at the time once a minute
    EXPECT_GT(UserMethods::PlayerState().DailyCardsTimestampEnd, CommonHelper::GetCurrentServerTicks())
        << "the shop still sells the cards of the day before";
}

// The spinner blocks the shop while the starter pack is being paid for. Another view may open above it.
TEST(Shop, ClosesTheSpinnerAfterTheAnswerEvenBelowAnAlert)
{
    ShopperOfTest menu;
    menu.OpenPage(menu.ShopPage);
    // Without an answer the spinner stays open, so that the alert can be put above it.
    menu.network->isBroken = true;
    menu.TapStarterPack(1);
    ASSERT_EQ(menu.View(), "blocker_spinner");
    // The spinner is no longer the top view when the answer arrives, so closing whatever is on top
    // would hit the alert instead.
    Alert::Instance()->ShowSimpleError(/*title=*/"", /*content=*/"", /*shadeDismissal=*/true);
    menu.world.Run(1);
    ASSERT_EQ(menu.View(), "alert");
    menu.network->isBroken = false;
    menu.world.Run(8);
    // Closes the alert, which uncovers whatever has remained below it.
    Touch::PressBack();
    menu.world.Run(3);
    // Doesn't ask for the shop, as an item of the starter pack may be on the screen by now.
    EXPECT_NE(menu.View(), "blocker_spinner");
    // Makes sure that the purchase went through, and that the spinner didn't close just because it
    // gave up.
    EXPECT_EQ(menu.GetBalance(Gems), StartGems - StarterPackPrice);
}
