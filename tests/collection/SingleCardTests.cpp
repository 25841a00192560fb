#include "collection/BoosterCardReveal.h"
#include "collection/BoosterView.h"
#include "menus/BoosterMenuCard.h"
#include "services/boosters/BoosterHelper.h"
#include "services/boosters/BoosterLoader.h"
#include "tests/collection/CollectorOfTest.h"
#include "tests/shop/ShopperOfTest.h"

// A card for 90 dust: too dear, then refused by the backend, then bought.
TEST(SingleCard, CanBeBoughtUntilItIsOwned)
{
    CollectorOfTest menu;
    menu.OpenPage(1);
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
    const auto back = [&] {
        Touch::PressBack();
        menu.world.Run(1.5);
    };
    open();
    EXPECT_EQ(MenuOfTest::Text("card_reveal_popup/offer/buy/label/text"), "90") << "the free price is for packs";
    buy(1.5);
    EXPECT_EQ(MenuOfTest::View(), "out_of_currency_popup");
    menu.Tap("out_of_currency_popup/shop", 1.5);
    EXPECT_EQ(MenuOfTest::View(), "card_reveal_popup") << "no shop sells dust";

    CommerceMethods::LocalPredictDustChange(100); // the backend knows of none
    buy(0.01);
    back();
    EXPECT_NE(MenuOfTest::View(), "cards") << "it waits for the answer";
    menu.world.Run(1);
    EXPECT_FALSE(BoosterHelper::IsUserOwningBooster("beacon"));
    back(); // it says what has gone wrong
    EXPECT_EQ(MenuOfTest::View(), "card_reveal_popup");

    Books& books = LocalPeers::Current().GetBackend()->GetPlayers().GetBooks();
    books.Book(UserMethods::Player()->userId, 11, 100, "test", CommonHelper::GetCurrentServerTime());
    CommerceMethods::UpdateAvailableDust();
    menu.world.Run(1);
    buy(5); // with the show of its being turned
    EXPECT_TRUE(BoosterHelper::IsUserOwningBooster("beacon"));
    EXPECT_EQ(CommerceMethods::AvailableDust(), 40);
    back();
    EXPECT_EQ(MenuOfTest::View(), "cards");

    open();
    EXPECT_EQ(MenuOfTest::Find("card_reveal_popup/offer").GetTransform().GetScale().x, 1) << "it had shrunk";
    Screen::Save("daily_card_owned");
    buy(1);
    EXPECT_EQ(CommerceMethods::AvailableDust(), 40);
}

TEST(SingleCard, KeepsNobodyWaiting)
{
    ShopperOfTest menu;
    menu.OpenPage(0);
    const std::string product = "b_" + UserMethods::PlayerState().DailyCardsInShop->front();
    menu.TapProduct(product);
    menu.network->isBroken = true;
    menu.Tap("card_reveal_popup/offer/buy", 9);
    Touch::PressBack();
    menu.world.Run(1);
    EXPECT_EQ(menu.View(), "shop");

    menu.TapProduct(product);
    menu.Tap("card_reveal_popup/offer/buy", 1); // it is on its way
    menu.network->isBroken = false;
    menu.world.Run(60);
    EXPECT_EQ(menu.GetBooks().CountOwned(UserMethods::Player()->userId, product), 1);
    Screen::Save("daily_card_revealed");
    Touch::PressBack();
    menu.world.Run(1);
    EXPECT_EQ(menu.View(), "shop");
}
