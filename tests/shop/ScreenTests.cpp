#include "tests/shop/ShopperOfTest.h"
#include "ui/scrolling/ScrollRectWithBounce.h"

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
}
