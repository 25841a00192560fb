#include "match/flow/GameFlow.h"
#include "match/state/GameState.h"
#include "platform/drawing/Screen.h"
#include "platform/files/Preferences.h"
#include "platform/touch/ClickableItem.h"
#include "services/KestrinHost.h"
#include "services/KestrinUtils.h"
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
        for (const auto* text :
             MenuOfTest::Find("debug_menu/list/content").GetComponentsInChildren<TextMesh>(IncludeInactive))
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

    Touch::PressBack();
    menu.world.Run(1);
    choose("Use every card: off");
    Touch::PressBack();
    menu.world.Run(1);
    Touch::Tap(0, -44);
    menu.world.Run(3);
    EXPECT_TRUE(MenuOfTest::Find("menu/selection").IsActive()) << "who owns three has nothing to choose";
    Touch::PressBack();
    menu.world.Run(1);

    choose("Test objects");
    menu.world.Run(0.9);
    EXPECT_EQ(MenuOfTest::Text("debug_menu/test_objects/now"), "FPS: 60.00");
    Screen::Save("debug_test_objects");
    Touch::PressBack();
    menu.world.Run(1);

    KestrinHost::Instance()->SetProduction(true);
    Scenes::Load("Main");
    menu.world.Run(1);
    EXPECT_FALSE(MenuOfTest::Find(Entry).IsActive());
    EXPECT_LT(UserMethods::Player()->GetLevel(), 12) << "what it has set counts no more";
}

TEST(AutoPlay, PlaysMatchAfterMatch)
{
    MenuOfTest menu;
    UserMethods::PlayerState().TutorialPlayed = true;
    UserMethods::PlayerState().IntroGamesCount = 2;
    UserMethods::PlayerState().currentEnergy = 100;
    UserMethods::UpdatePlayerState();
    KestrinUtils::StartAutoPlay();
    Scenes::Load("Main");
    for (int match = 0; match < 2; ++match) {
        ASSERT_TRUE(menu.world.RunUntil([] { return Scenes::GetCurrent() == "Board"; }, 60));
        menu.world.Run(14);
        GameFlow::Instance()->GetGameState().SendPlayerResignedState();
        GameFlow::Instance()->GameOver();
        ASSERT_TRUE(menu.world.RunUntil([] { return Scenes::GetCurrent() == "Main"; }, 60));
    }
}
