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

constexpr int Coins = 1, Gems = 10, Dust = 11;

std::string ShownCoins() { return MenuOfTest::Text("menu/top/bars/coins/amount"); }

} // namespace

TEST(Shop, SellsByTouchWhateverBecomesOfTheAnswers)
{
    struct Case {
        const char* product;
        int64_t coins, gems; // that it changes
        int energy;          // after it
    };
    const Case cases[] = {
        {"gem_pack_1", -250, 10, 18},
        {"coin_pack_2", 550, -50, 18},
        {"Refill_all_energy", -60, 0, 25},
        {"Unlimited_energy_small", 0, -30, 25},
    };
    for (const bool losesAnswers : {false, true}) {
        ShopperOfTest menu;
        menu.network->losesAnswers = losesAnswers;
        menu.OpenPage(0);
        int64_t coins = 1250, gems = 384;
        for (const Case& given : cases) {
            SCOPED_TRACE(given.product);
            menu.TapProduct(given.product);
            ASSERT_EQ(menu.View(), "product_info_popup");
            menu.Tap("product_info_popup/buy", 0.1);
            menu.Tap("product_info_popup/buy", 10); // it is bought once
            EXPECT_EQ(menu.View(), "shop");
            EXPECT_EQ(menu.Has(Coins), coins += given.coins);
            EXPECT_EQ(menu.Has(Gems), gems += given.gems);
            EXPECT_EQ(ShownCoins(), std::to_string(coins));
            EXPECT_EQ(UserMethods::PlayerState().currentEnergy, given.energy);
        }
        menu.TapProduct("Refill_all_energy");
        EXPECT_EQ(menu.View(), "alert");
        EXPECT_TRUE(UserMethods::PlayerState().HasUserUnlimitedEnergy());
    }
}

TEST(Shop, LeadsFromTooFewCoinsToWhereThereAreMore)
{
    ShopperOfTest menu({{Coins, 40}, {Gems, 100}});
    menu.OpenPage(0);
    menu.TapProduct("gem_pack_1");
    menu.Tap("product_info_popup/buy", 1);
    ASSERT_EQ(menu.View(), "out_of_currency_popup");
    menu.Tap("out_of_currency_popup/shop", 2);
    EXPECT_EQ(menu.View(), "shop");
    menu.TapProduct("coin_pack_1");
    menu.Tap("product_info_popup/buy", 4);
    EXPECT_EQ(ShownCoins(), "140");
}

TEST(Shop, TakesBackWhatTheBackendRefuses)
{
    ShopperOfTest menu;
    menu.OpenPage(0);
    menu.GetBooks().Book(UserMethods::Player()->userId, Coins, -1245, "test", 0); // spent on another device
    menu.TapProduct("Refill_all_energy");
    menu.Tap("product_info_popup/buy", 6);
    EXPECT_EQ(menu.View(), "out_of_currency_popup");
    EXPECT_EQ(UserMethods::PlayerState().currentEnergy, 18);
    EXPECT_EQ(menu.Has(Coins), 5);
    EXPECT_EQ(ShownCoins(), "5");
}

TEST(Shop, SellsNoEnergyThatHasComeMeanwhile)
{
    const auto comesBack = [] {
        TWUserState& state = UserMethods::PlayerState();
        state.lastEnergyGivenTimestamp = CommonHelper::GetCurrentServerTicks() - Times::TicksPerDay;
    };
    const auto isUnlimited = [] {
        CommerceMethods::PurchaseUnlimitedEnergy(*CommerceMethods::GetProductWithName("Unlimited_energy_big"));
    };
    struct Case {
        const char* product;
        std::function<void()> happens;
    };
    for (const Case& given : {Case{"Refill_all_energy", comesBack},
                              {"Refill_all_energy", isUnlimited},
                              {"Unlimited_energy_small", isUnlimited}}) {
        ShopperOfTest menu;
        menu.OpenPage(0);
        menu.TapProduct(given.product);
        ASSERT_EQ(menu.View(), "product_info_popup");
        given.happens();
        menu.Tap("product_info_popup/buy", 1);
        EXPECT_EQ(menu.View(), "shop");
        EXPECT_EQ(menu.Has(Coins), 1250);
        EXPECT_EQ(menu.Has(Gems), 384);
    }
}

TEST(Shop, SaysWhatHasNothingToDoWithMoney)
{
    ShopperOfTest menu;
    menu.OpenPage(0);
    auto withdrawn = std::make_shared<CommerceProduct>(*CommerceMethods::GetProductWithName("coin_pack_1"));
    withdrawn->productId = 0;
    withdrawn->name = "coin_pack_of_yesterday";
    auto& popup = *MenuOfTest::Find("product_info_popup").GetComponent<ProductInfoPopup>();
    popup.SetupView(withdrawn, StoreCellType::CoinPack);
    NavigationManager::Instance()->Push(popup.GetViewController());
    menu.world.Run(1);
    menu.Tap("product_info_popup/buy", 3);
    EXPECT_EQ(menu.View(), "alert");
    Screen::Save("shop_refuses");
    EXPECT_EQ(CommerceMethods::AvailableGems(), 384);
    Touch::PressBack();
    menu.world.Run(1);
    menu.Tap("product_info_popup/buy", 3);
    EXPECT_EQ(menu.View(), "alert") << "it can be tried again";
}

TEST(Shop, CanBeUsedWhileAnAnswerIsLate)
{
    ShopperOfTest menu;
    menu.OpenPage(0);
    menu.network->isBroken = true;
    menu.TapProduct("gem_pack_1");
    menu.Tap("product_info_popup/buy", 20);
    EXPECT_EQ(ShownCoins(), "1000");
    Touch::PressBack();
    menu.world.Run(1);
    menu.TapOffer(20);
    EXPECT_EQ(menu.View(), "shop");
    menu.TapProduct("gem_pack_2");
    menu.Tap("product_info_popup/buy", 1);
    EXPECT_EQ(menu.View(), "out_of_currency_popup") << "what is being paid can't be spent again";
    Touch::PressBack();
    menu.world.Run(1);
    Touch::PressBack();
    menu.network->isBroken = false;
    menu.world.Run(120);
    EXPECT_EQ(menu.Has(Coins), 1300);
    EXPECT_EQ(menu.Has(Gems), 364);
    EXPECT_EQ(CommerceMethods::AvailableGems(), 364);
}

TEST(Shop, HandsOverTheStarterPackOnce)
{
    ShopperOfTest menu;
    EXPECT_TRUE(MenuOfTest::Find("menu/tabs/shop/offer/content").IsActive());
    menu.OpenPage(0);
    EXPECT_FALSE(MenuOfTest::Find("menu/tabs/shop/offer/content").IsActive());
    auto& offer = *MenuOfTest::Find("menu/pages/shop/list").GetComponentInChildren<StarterPackCell>();
    menu.TapOffer(3, "body/title");
    EXPECT_EQ(ShownCoins(), "1250") << "whoever looks at it hasn't bought it";
    menu.TapOffer(0.1);
    menu.TapOffer(0);
    ASSERT_TRUE(menu.world.RunUntil([] { return ShownCoins() != "1250"; }));
    menu.TapProduct("booster_pack_premium_picker", 3);
    EXPECT_EQ(menu.View(), "pack_open") << "the next thing waits";
    Touch::PressBack();
    for (int second = 0; second < 20; ++second) {
        menu.world.Run(1);
        if (menu.View() == "card_reveal_popup") Touch::Tap(0, -500);
    }
    EXPECT_EQ(menu.View(), "shop");
    EXPECT_FALSE(offer.GetObject().IsActive());
    EXPECT_EQ(menu.Has(Gems), 354);
    EXPECT_EQ(ShownCoins(), "1550");
    EXPECT_EQ(menu.GetBooks().CountOwned(UserMethods::Player()->userId, "b_mirror"), 1);
    EXPECT_TRUE(UserMethods::PlayerState().HasUserUnlimitedEnergy());
}

TEST(Shop, TheBackKeyDoesNotCloseTheGameBetweenTheStarterPacksPopups)
{
    ShopperOfTest menu;
    menu.OpenPage(0);
    auto& offer = *MenuOfTest::Find("menu/pages/shop/list").GetComponentInChildren<StarterPackCell>();
    menu.TapOffer(1);
    for (int press = 0; offer.GetObject().IsActive(); ++press) {
        ASSERT_LT(press, 60) << "the offer never goes";
        Touch::PressBack();
        menu.world.Run(0.7);
    }
    EXPECT_FALSE(menu.world.WantsToQuit());
    EXPECT_EQ(menu.View(), "shop");
    Touch::PressBack();
    menu.world.Run(1);
    EXPECT_TRUE(menu.world.WantsToQuit()) << "nothing else is open";
}

TEST(Shop, AnOfferGoesWhenItsTimeIsUp)
{
    ShopperOfTest menu;
    menu.OpenPage(0);
    auto& offer = *MenuOfTest::Find("menu/pages/shop/list").GetComponentInChildren<StarterPackCell>();
    UserMethods::PlayerState().StarterBundleEndsTimestamp =
        Times::TicksFromUnix(CommonHelper::GetCurrentServerTime() + 90'000);
    menu.world.Run(61);
    EXPECT_TRUE(offer.GetObject().IsActive());
    menu.world.Run(31);
    EXPECT_FALSE(offer.GetObject().IsActive());
}

TEST(Shop, HasOtherCardsAfterMidnight)
{
    const auto cards = [] { return *UserMethods::PlayerState().DailyCardsInShop; };
    ShopperOfTest menu;
    menu.OpenPage(0);
    const auto today = cards();
    EXPECT_EQ(today.size(), 3);
    menu.OpenPage(1);
    menu.OpenPage(0);
    EXPECT_EQ(cards(), today);

    menu.TapProduct("b_" + today.front());
    ASSERT_EQ(menu.View(), "card_reveal_popup");
    menu.Tap("card_reveal_popup/offer/buy", 4);
    EXPECT_EQ(menu.Has(Dust), 105);
    EXPECT_EQ(menu.GetBooks().CountOwned(UserMethods::Player()->userId, "b_" + today.front()), 1);
    for (const StoreCell* cell : MenuOfTest::Find("menu/pages/shop/list").GetComponentsInChildren<StoreCell>())
        if (cell->GetCellType() == StoreCellType::DailyCard) {
            const bool isBought = cell->GetProduct()->name == "b_" + today.front();
            EXPECT_EQ(cell->GetObject().Find("owned")->IsActiveSelf(), isBought);
            EXPECT_EQ(cell->GetObject().Find("button")->IsActiveSelf(), !isBought);
        }
    Touch::PressBack();
    menu.world.Run(2);
    Screen::Save("shop_card_owned");

    TWUserState& state = UserMethods::PlayerState();
    state.DailyCardsTimestampEnd = Times::TicksFromUnix(
        CommonHelper::TimestampInMilliSecondsLocalTime(CommonHelper::GetCurrentServerTime()) + 30'000);
    state.DailyCardsInShop = {{"no_longer_known"}};
    menu.world.Run(100);
    EXPECT_EQ(cards().size(), 3);
}

// Beginners, to whom no epic card is open yet, have the cards of any other day.
TEST(Shop, SellsAnEpicCardOnSaturdays)
{
    const auto cards = [](RarityLevel rarity) {
        auto cells = MenuOfTest::Find("menu/pages/shop/list").GetComponentsInChildren<StoreCell>();
        std::erase_if(cells, [rarity](const StoreCell* cell) {
            return cell->GetCellType() != StoreCellType::DailyCard || cell->GetBooster()->rariry != rarity;
        });
        return cells;
    };
    const auto isSaturday = [] {
        const int64_t now = CommonHelper::GetCurrentServerTime();
        return ShortWeekday(CommonHelper::TimestampInMilliSecondsLocalTime(now), "en") == "Sat";
    };
    for (const bool isBeginner : {true, false}) {
        ShopperOfTest menu({{Coins, 1250}, {Gems, 384}, {Dust, 310}});
        UserMethods::Player()->publicClientReadState = WriteJson(
            TWPublicUserState{.userExperience = GameConfigMethods::GetLevelConfigForLevel(isBeginner ? 6 : 7).minXp});
        menu.OpenPage(0);
        for (int day = 0; day < 7; ++day) {
            const bool hasEpic = !isBeginner && isSaturday();
            EXPECT_EQ(cards(RarityLevel::Common).size(), hasEpic ? 1 : 2);
            EXPECT_EQ(cards(RarityLevel::Rare).size(), 1);
            ASSERT_EQ(cards(RarityLevel::Epic).size(), hasEpic);
            if (hasEpic) {
                const std::string card = cards(RarityLevel::Epic).front()->GetProduct()->name;
                menu.TapProduct(card);
                menu.Tap("card_reveal_popup/offer/buy", 8);
                EXPECT_EQ(menu.Has(Dust), 10);
                EXPECT_EQ(menu.GetBooks().CountOwned(UserMethods::Player()->userId, card), 1);
                Touch::PressBack();
                menu.world.Run(2);
                Screen::Save("shop_epic_card_owned");
            }
            menu.world.Step(24 * 3600);
            menu.world.Run(2);
        }
    }
}

TEST(Shop, HasNoPlaceLeftOverOnDaysWithFewerCards)
{
    ShopperOfTest menu;
    menu.OpenPage(0);
    for (const std::vector<std::string>& cards : {std::vector<std::string>{"muse", "twin", "boulder", "sunrise"},
                                                  {"muse", "twin"},
                                                  {"muse", "twin", "sunrise"}}) {
        menu.OpenPage(1);
        UserMethods::PlayerState().DailyCardsInShop = cards;
        menu.OpenPage(0);
        std::vector<std::string> shown;
        for (const StoreCell* cell : MenuOfTest::Find("menu/pages/shop/list").GetComponentsInChildren<StoreCell>())
            if (cell->GetCellType() == StoreCellType::DailyCard)
                shown.push_back(cell->GetBooster()->boosterInternalName);
        EXPECT_EQ(shown, cards);
        Screen::Save("shop_" + std::to_string(cards.size()) + "_cards");
    }
}

// Unlimited energy isn't added up, and while it lasts the shop sells none.
TEST(Shop, TakesNoMoneyForWhatIsBeingPaid)
{
    struct Case {
        const char *product, *again;
        int64_t coins, gems; // that it changes
    };
    const Case cases[] = {
        {"gem_pack_1", "gem_pack_1", -250, 10},
        {"coin_pack_1", "coin_pack_1", 100, -10},
        {"Unlimited_energy_small", "Unlimited_energy_big", 0, -30},
    };
    ShopperOfTest menu;
    menu.OpenPage(0);
    int64_t coins = 1250, gems = 384;
    for (const Case& given : cases) {
        SCOPED_TRACE(given.product);
        menu.network->delay = 6;
        menu.TapProduct(given.product);
        menu.Tap("product_info_popup/buy", 0.3);
        Touch::PressBack();
        menu.world.Run(1);
        menu.TapProduct(given.again);
        menu.Tap("product_info_popup/buy", 0.3);
        EXPECT_EQ(menu.View(), "product_info_popup");
        Screen::Save("shop_product_awaited");
        menu.network->delay = 0;
        menu.world.Run(30);
        EXPECT_EQ(menu.View(), "shop");
        EXPECT_EQ(menu.Has(Coins), coins += given.coins);
        EXPECT_EQ(menu.Has(Gems), gems += given.gems);
    }
}

TEST(Shop, WaitsWithItsNewCardsForAnOpenOffer)
{
    ShopperOfTest menu;
    menu.OpenPage(0);
    const std::string offered = UserMethods::PlayerState().DailyCardsInShop->front();
    const auto leaveUntilMidnight = [](int64_t milliseconds) {
        UserMethods::PlayerState().DailyCardsTimestampEnd = Times::TicksFromUnix(
            CommonHelper::TimestampInMilliSecondsLocalTime(CommonHelper::GetCurrentServerTime()) + milliseconds);
    };
    menu.TapProduct("b_" + offered);
    ASSERT_EQ(menu.View(), "card_reveal_popup");
    const auto* picture = Scenes::FindComponents<BoosterMenuCard>().back();
    for (const BoosterMenuCard* card : Scenes::FindComponents<BoosterMenuCard>())
        if (card->GetObject().GetLayer() == "_MainPopup") picture = card;
    leaveUntilMidnight(10'000);
    menu.world.Run(100);
    EXPECT_EQ(picture->GetBooster()->boosterInternalName, offered);
    EXPECT_EQ(UserMethods::PlayerState().DailyCardsInShop->front(), offered);
    Touch::PressBack();
    menu.world.Run(70);
    EXPECT_GT(UserMethods::PlayerState().DailyCardsTimestampEnd, CommonHelper::GetCurrentServerTicks());
}

// A purchase that comes back, or anything else, may lie over the wheel.
TEST(Shop, LetsGoOfWhoBuysItsOfferWhateverOpensMeanwhile)
{
    ShopperOfTest menu;
    menu.OpenPage(0);
    menu.network->isBroken = true;
    menu.TapOffer(1);
    ASSERT_EQ(menu.View(), "blocker_spinner");
    Alert::Instance()->ShowSimpleError("", "", true);
    menu.world.Run(1);
    ASSERT_EQ(menu.View(), "alert");
    menu.network->isBroken = false;
    menu.world.Run(8);
    Touch::PressBack();
    menu.world.Run(3);
    EXPECT_NE(menu.View(), "blocker_spinner");
    EXPECT_EQ(menu.Has(Gems), 354);
}
