/*
 * Walks through the screens that show cards and saves a picture of each, for several window sizes
 * and languages. A helper makes the whole round in the menu that it is given, checks on the way
 * that the expected popups have opened, and ends by leaving the selection again, so that one menu
 * can serve round after round. The window and the language are global state: they must be set
 * before a round and stay in force until changed.
 */
#include "collection/BoosterCardReveal.h"
#include "collection/BoosterView.h"
#include "menus/BoosterMenuCard.h"
#include "services/boosters/BoosterLoader.h"
#include "tests/collection/CollectorOfTest.h"
#include "ui/scrolling/ScrollRectWithBounce.h"
#include "ui/texts/LanguageSelection.h"

namespace {

// Saves pictures of the screens that show cards. `suffix` ends the names of their files.
void Draw(CollectorOfTest& menu, const std::string& suffix)
{
    menu.OpenPage(menu.CardsPage);
    Screen::Save("cards_page" + suffix);
    auto& page = *MenuOfTest::Find("menu/pages/cards").GetComponent<BoosterView>();
    for (const char* card : {"mirror", "beacon", "raven"}) { // owned, to be found, and unlocked at a later level
        page.ShowCardDescription(*page.GetCardInListWithName(card));
        menu.world.Run(1.5);
        EXPECT_EQ(menu.View(), "card_info_popup");
        Screen::Save("card_info_" + std::string(card) + suffix);
        Touch::PressBack();
        menu.world.Run(1.5);
    }
    page.GetScrollRect().ScrollToY(1e6f); // to the end
    menu.world.Run(1);
    Screen::Save("cards_page_end" + suffix);
    // The popup is filled and pushed by hand, so this works whichever cards the shop offers.
    auto& popup = *MenuOfTest::Find("card_reveal_popup").GetComponent<BoosterCardReveal>();
    for (const char* card : {"meteor", "beacon"}) { // owned, and for sale
        popup.SetupView(StoreCellType::DailyCard, CommerceMethods::GetBoosterProduct(card),
                        BoosterLoader::Instance()->GetBoosterWithName(card),
                        &page.GetCardInListWithName(card)->GetObject());
        NavigationManager::Instance()->Push(popup.GetViewController());
        menu.world.Run(1.5);
        EXPECT_EQ(menu.View(), "card_reveal_popup");
        Screen::Save("daily_card_" + std::string(card) + suffix);
        Touch::PressBack();
        menu.world.Run(1.5);
    }
    menu.OpenPage(menu.HomePage);
    Touch::Tap(0, -44); // the play button
    menu.world.Run(3);
    EXPECT_TRUE(MenuOfTest::Find("menu/selection").IsActive());
    Screen::Save("selection" + suffix);
    Touch::PressBack();
    menu.world.Run(4);
}

} // namespace

TEST(CardScreens, FitEachWindowAndLanguage)
{
    CollectorOfTest menu;
    Draw(menu, "");
    Screen::SetSize({1080, 2400});
    Draw(menu, "_tall");
    // About as slender as the window before, since 600 / 1334 and 1080 / 2400 are both 0.45, but
    // with far fewer pixels.
    Screen::SetSize({600, 1334});
    Draw(menu, "_narrow");
    LanguageSelection::SetAppLanguage(Language::de);
    LanguageSelection::SetLocaliseFileFromLanguage();
    // Without this, the German round would still use the narrow window of 600 pixels.
    Screen::SetSize({750, 1334});
    Draw(menu, "_de");
    LanguageSelection::SetAppLanguage(Language::fr);
    LanguageSelection::SetLocaliseFileFromLanguage();
    menu.OpenPage(menu.CardsPage);
    MenuOfTest::Find("menu/pages/cards").GetComponent<BoosterView>()->GetScrollRect().ScrollToY(500);
    menu.world.Run(1);
    Screen::Save("cards_page_fr"); // some names have accents on their second line
}
