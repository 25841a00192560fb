/*
 * Leads the shop and its popups through their states and saves a picture of each, while the
 * expectations make sure that the right view is on top. The first two tests vary the product, the
 * screen's size and the language, and the last one follows the lock of the shop from closed to
 * open. Each step lets the world run before the picture is taken, as views and lists need time to
 * come to rest.
 */
#include "menus/OutOfCurrencyPopup.h"
#include "menus/OutOfEnergyPopup.h"
#include "services/challenges/DailyChallenge.h"
#include "tests/shop/ShopperOfTest.h"
#include "ui/texts/LanguageSelection.h"

TEST(ShopScreens, OpenForEachKindOfProduct)
{
    ShopperOfTest menu;
    Screen::DrawOffscreen(); // popups blur what they cover
    // Sets the position directly instead of dragging, then gives the list a moment to settle.
    const auto scrollTo = [&](float y) {
        MenuOfTest::Find("menu/pages/shop/list").GetComponent<ScrollRectWithBounce>()->SetScrollYPosition(y);
        menu.world.Run(0.3);
    };
    const auto back = [&] {
        Touch::PressBack();
        menu.world.Run(1);
    };
    Screen::Save("shop_badge");
    menu.OpenPage(menu.ShopPage);
    Screen::Save("shop");
    scrollTo(900);
    Screen::Save("shop_below");
    for (const char* product : {"gem_pack_2", "Refill_all_energy", "Unlimited_energy_big"}) {
        menu.TapProduct(product);
        EXPECT_EQ(menu.View(), "product_info_popup");
        Screen::Save("buy_" + std::string(product));
        back();
    }
    menu.TapProduct("gem_pack_3");
    menu.Tap("product_info_popup/buy");
    EXPECT_EQ(menu.View(), "out_of_currency_popup");
    Screen::Save("out_of_coins");
    // Two views are open: the first press closes the popup about the coins, the second the product
    // below it.
    back();
    back();
    menu.TapProduct("booster_pack_premium_picker");
    EXPECT_EQ(menu.View(), "pack_open");
    Screen::Save("buy_pack");
    back();
    Screen::Save("shop_after_pack");
    // The shop stays open while the size changes, so its layout has to adapt in place. Scrolling
    // to the top gives the pictures the same starting point.
    for (const auto& [name, size] : {std::pair("tall", Vector2(1080, 2400)), std::pair("narrow", Vector2(600, 1334)),
                                     std::pair("tablet", Vector2(1536, 2048))}) {
        Screen::SetSize(size);
        scrollTo(0);
        Screen::Save("shop_" + std::string(name));
    }
}

TEST(ShopScreens, OpenInOtherLanguages)
{
    ShopperOfTest menu;
    // The language has to be chosen first, as the second call takes the texts from it. Menus that
    // are already open must then show the new texts.
    const auto speak = [&](Language language) {
        LanguageSelection::SetAppLanguage(language);
        LanguageSelection::SetLocaliseFileFromLanguage();
        menu.world.Run(2);
    };
    speak(Language::fr);
    Screen::Save("shop_badge_fr"); // French has the longest names
    speak(Language::de);
    Screen::Save("shop_badge_de");
    menu.OpenPage(menu.ShopPage);
    Screen::Save("shop_de");
    MenuOfTest::Find("menu/pages/shop/list").GetComponent<ScrollRectWithBounce>()->SetScrollYPosition(900);
    menu.TapProduct("Unlimited_energy_small");
    EXPECT_EQ(menu.View(), "product_info_popup");
    Screen::Save("buy_energy_de");
    Touch::PressBack();
    menu.world.Run(1);
    Screen::Save("shop_below_de");
    // The popup serves several currencies, so it is set up for dust before it is pushed.
    OutOfCurrencyPopup::Instance()->SetupViewBlueGems(menu.Dust, /*navigateManually=*/true); // "blue gems" are dust
    NavigationManager::Instance()->Push(ViewNames::OutOfCurrencyPopup);
    menu.world.Run(1);
    Screen::Save("out_of_dust_de");
    Touch::PressBack();
    menu.world.Run(1);
    // Pushed directly, so the player needs no selection of cards that costs too much energy.
    NavigationManager::Instance()->Push(OutOfEnergyPopup::Instance()->GetViewController());
    menu.world.Run(1);
    EXPECT_EQ(menu.View(), "out_of_energy_popup");
    Screen::Save("out_of_energy_de");
    speak(Language::sv);
    // The popup about energy is still open and would cover the shop.
    menu.OpenMenusWithoutPopups();
    menu.OpenPage(menu.ShopPage);
    Screen::Save("shop_sv"); // in Swedish, the dots above a second line need room
}

TEST(ShopScreens, AreLockedUntilTheTutorialLeadsToTheShop)
{
    MenuOfTest menu;
    TWUserState& state = UserMethods::PlayerState();
    // The lock needs both this flag and the challenge below, and both are set before the page is
    // opened.
    state.StoreLocked = true;
    state.SetDailyChallenge(0, DailyChallenge::Load("first_matches")); // the shop is locked only during this one
    TabBar::Instance()->ChangeTab(ShopperOfTest::ShopPage);
    menu.world.Run(2);
    EXPECT_TRUE(MenuOfTest::Find("menu/pages/shop/locked").IsActive());
    Screen::Save("shop_locked");
    state.StoreLocked = false; // as the tutorial does
    // Leaves the page and comes back, since the lock is expected to vanish on the next visit, not
    // under the player's eyes.
    TabBar::Instance()->ChangeTab(ShopperOfTest::CardsPage);
    menu.world.Run(1);
    TabBar::Instance()->ChangeTab(ShopperOfTest::ShopPage);
    menu.world.Run(1);
    EXPECT_FALSE(MenuOfTest::Find("menu/pages/shop/locked").IsActive());
}
