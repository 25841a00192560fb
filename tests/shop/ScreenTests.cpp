#include "tests/shop/ShopperOfTest.h"

TEST(ShopScreens, Draw)
{
    ShopperOfTest menu;
    Screen::Save("shop_badge");
    menu.OpenPage(0);
    Screen::Save("shop");
    auto& list = *MenuOfTest::Find("menu/pages/shop/list").GetComponent<ScrollRectWithBounce>();
    list.SetScrollYPosition(900);
    menu.world.Run(0.5);
    Screen::Save("shop_below");
    for (const char* product : {"gem_pack_2", "Refill_all_energy", "Unlimited_energy_big"}) {
        menu.TapProduct(product);
        EXPECT_EQ(menu.View(), "product_info_popup");
        Screen::Save("buy_" + std::string(product));
        Touch::PressBack();
        menu.world.Run(1);
    }
    menu.TapProduct("gem_pack_3");
    menu.Tap("product_info_popup/buy");
    EXPECT_EQ(menu.View(), "out_of_currency_popup");
    Screen::Save("out_of_coins");
}
