#include "collection/BoosterCardReveal.h"
#include "collection/BoosterView.h"
#include "menus/BoosterMenuCard.h"
#include "services/boosters/BoosterHelper.h"
#include "services/boosters/BoosterLoader.h"
#include "tests/collection/CollectorOfTest.h"
#include "tests/shop/ShopperOfTest.h"

// The player tries to buy a card for 90 dust: first with too little, then with dust that the backend doesn't know of,
// and at last with enough.
TEST(SingleCard, CanBeBoughtOnce)
{
    CollectorOfTest menu;
    menu.OpenPage(menu.CardsPage);
    constexpr int Price = 90, Gift = 100; // in dust
    auto& popup = *MenuOfTest::Find("card_reveal_popup").GetComponent<BoosterCardReveal>();
    const auto open = [&] {
        auto& cards = *MenuOfTest::Find("menu/pages/cards").GetComponent<BoosterView>();
        popup.SetupView(StoreCellType::DailyCard, CommerceMethods::GetBoosterProduct("beacon"),
                        BoosterLoader::Instance()->GetBoosterWithName("beacon"),
                        &cards.GetCardInListWithName("beacon")->GetObject());
        NavigationManager::Instance()->Push(popup.GetViewController());
        menu.world.Run(1.5);
    };
    const auto buy = [&](double seconds) { menu.Tap("card_reveal_popup/offer/buy", seconds); };
    const auto pressBack = [&] {
        Touch::PressBack();
        menu.world.Run(1.5);
    };
    open();
    EXPECT_EQ(MenuOfTest::Text("card_reveal_popup/offer/buy/label/text"), "90")
        << "the popup doesn't show the card's price";
    buy(1.5);
    EXPECT_EQ(MenuOfTest::View(), "out_of_currency_popup");
    menu.Tap("out_of_currency_popup/shop", 1.5);
    EXPECT_EQ(MenuOfTest::View(), "card_reveal_popup") << "the popup must not lead to the shop, which sells no dust";

    CommerceMethods::LocalPredictDustChange(Gift); // only the game knows of this dust: the backend will refuse
    buy(0.01);
    pressBack();
    EXPECT_NE(MenuOfTest::View(), "cards") << "the view has closed before the answer";
    menu.world.Run(1);
    EXPECT_FALSE(BoosterHelper::IsUserOwningBooster("beacon"));
    pressBack(); // closes the alert
    EXPECT_EQ(MenuOfTest::View(), "card_reveal_popup");

    Books& books = LocalPeers::Current().GetBackend()->GetPlayers().GetBooks();
    books.Book(UserMethods::Player()->userId, menu.Dust, Gift, "test", CommonHelper::GetCurrentServerTime());
    CommerceMethods::UpdateAvailableDust();
    menu.world.Run(1);
    buy(5); // includes the animation that turns the card over
    EXPECT_TRUE(BoosterHelper::IsUserOwningBooster("beacon"));
    EXPECT_EQ(CommerceMethods::AvailableDust(), menu.StartDust + Gift - Price);
    pressBack();
    EXPECT_EQ(MenuOfTest::View(), "cards");

    open();
    EXPECT_EQ(MenuOfTest::Find("card_reveal_popup/offer").GetTransform().GetScale().x, 1)
        << "the offer is still as small as after the purchase";
    Screen::Save("daily_card_owned");
    buy(1);
    EXPECT_EQ(CommerceMethods::AvailableDust(), menu.StartDust + Gift - Price) << "the card was bought twice";
}

TEST(SingleCard, CanBeLeftWhileThePurchaseIsPending)
{
    ShopperOfTest menu;
    menu.OpenPage(menu.ShopPage);
    const std::string product = "b_" + UserMethods::PlayerState().DailyCardsInShop->front();
    menu.TapProduct(product);
    menu.network->isBroken = true;
    menu.Tap("card_reveal_popup/offer/buy", 9); // after 8 seconds without an answer, the view can be closed
    Touch::PressBack();
    menu.world.Run(1);
    EXPECT_EQ(menu.View(), "shop");

    menu.TapProduct(product);
    menu.Tap("card_reveal_popup/offer/buy", 1); // must not buy the card again
    menu.network->isBroken = false;
    menu.world.Run(60); // until the game has tried again
    EXPECT_EQ(menu.GetBooks().CountOwned(UserMethods::Player()->userId, product), 1);
    Screen::Save("daily_card_revealed");
    Touch::PressBack();
    menu.world.Run(1);
    EXPECT_EQ(menu.View(), "shop");
}
