#include "collection/BoosterCardReveal.h"
#include "collection/BoosterView.h"
#include "menus/BoosterMenuCard.h"
#include "services/boosters/BoosterLoader.h"
#include "tests/collection/CollectorOfTest.h"

TEST(CardScreens, Draw)
{
    CollectorOfTest menu;
    menu.OpenPage(1);
    Screen::Save("cards_page");
    auto& page = *MenuOfTest::Find("menu/pages/cards").GetComponent<BoosterView>();
    page.ShowCardDescription(*page.GetCardInListWithName("mirror"));
    menu.world.Run(0.2);
    Screen::Save("card_info_flies");
    menu.world.Run(1.5);
    Screen::Save("card_info");
    Touch::PressBack();
    menu.world.Run(1.5);
    Screen::Save("cards_page_after");
    auto& shop = *MenuOfTest::Find("card_reveal_popup").GetComponent<BoosterCardReveal>();
    for (const char* name : {"meteor", "beacon"}) {
        shop.SetupView(StoreCellType::DailyCard, CommerceMethods::GetBoosterProduct(name),
                       BoosterLoader::Instance()->GetBoosterWithName(name),
                       &page.GetCardInListWithName(name)->GetObject());
        NavigationManager::Instance()->Push(shop.GetViewController());
        menu.world.Run(1.5);
        Screen::Save("daily_card_" + std::string(name));
        Touch::PressBack();
        menu.world.Run(1.5);
    }
    menu.OpenPage(2);
    Touch::Tap(0, -44);
    menu.world.Run(1.5);
    Screen::Save("selection_comes");
    menu.world.Run(2);
    Screen::Save("selection");
}
