#include "platform/drawing/Screen.h"
#include "platform/files/Preferences.h"
#include "platform/touch/ClickableItem.h"
#include "services/KestrinHost.h"
#include "tests/support/MenuOfTest.h"

TEST(DebugMenu, PutsTesterWhereTheyWant)
{
    constexpr std::string_view Entry = "menu/pages/home/upper/debug";
    MenuOfTest menu;
    menu.Tap(Entry, 1);
    ASSERT_EQ(MenuOfTest::View(), "debug_menu");
    menu.Type("debug_menu/number", "12");
    Screen::Save("debug_menu");

    SceneObject& rows = MenuOfTest::Find("debug_menu/list/content");
    const Vector3 first = rows.GetChild(0).GetTransform().GetPosition();
    Touch::Tap(first.x, first.y);
    menu.world.Run(2);
    EXPECT_EQ(UserMethods::Player()->GetLevel(), 12);

    const auto choose = [&](std::string_view row) {
        menu.Tap(Entry, 1);
        for (const auto* text : MenuOfTest::Find("debug_menu/list/content").GetComponentsInChildren<TextMesh>(true))
            if (text->GetText() == row) text->GetObject().GetComponentInParent<ClickableItem>()->OnClick();
        menu.world.Run(2);
    };
    constexpr const char* Bought = "StarterPack_Onetime";
    Books& books = LocalPeers::Current().GetBackend()->GetPlayers().GetBooks();
    books.AddToInventory(UserMethods::Player()->userId, Bought, 1);
    UserMethods::AddLocallyToInventory(Bought);
    choose("Reset starter pack");
    EXPECT_EQ(books.CountOwned(UserMethods::Player()->userId, Bought), 0);
    Touch::PressBack();
    menu.world.Run(1);
    choose("Rate the game");
    EXPECT_EQ(MenuOfTest::View(), "rate_us_popup");

    KestrinHost::Instance()->SetProduction(true);
    Scenes::Load("Main");
    menu.world.Run(1);
    EXPECT_FALSE(MenuOfTest::Find(Entry).IsActive());
    EXPECT_LT(UserMethods::Player()->GetLevel(), 12) << "what it has set counts no more";
}
