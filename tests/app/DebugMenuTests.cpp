#include "match/flow/GameFlow.h"
#include "match/state/GameState.h"
#include "platform/drawing/Screen.h"
#include "platform/files/Preferences.h"
#include "platform/touch/ClickableItem.h"
#include "services/KestrinHost.h"
#include "services/KestrinUtils.h"
#include "tests/support/MenuOfTest.h"

TEST(DebugMenu, ChangesThePlayersProgressAndOpensViews)
{
    constexpr std::string_view DebugButton = "menu/pages/home/upper/debug";
    MenuOfTest menu;
    menu.Tap(DebugButton, 1);
    ASSERT_EQ(MenuOfTest::View(), "debug_menu");
    menu.Type("debug_menu/number", "12");
    Screen::Save("debug_menu");

    SceneObject& rows = MenuOfTest::Find("debug_menu/list/content");
    const Vector3 setLevel = rows.GetChild(0).GetTransform().GetPosition();
    Touch::Tap(setLevel.x, setLevel.y);
    menu.world.Run(2);
    EXPECT_EQ(UserMethods::Player()->GetLevel(), 12);

    // Opens the debug menu and clicks a row.
    const auto choose = [&](std::string_view row) {
        menu.Tap(DebugButton, 1);
        for (const auto* text :
             MenuOfTest::Find("debug_menu/list/content").GetComponentsInChildren<TextMesh>(IncludeInactive))
            if (text->GetText() == row) text->GetObject().GetComponentInParent<ClickableItem>()->OnClick();
        menu.world.Run(2);
    };
    constexpr const char* StarterPackMarker = "StarterPack_Onetime"; // owned by players who have bought the pack
    Books& books = LocalPeers::Current().GetBackend()->GetPlayers().GetBooks();
    books.AddToInventory(UserMethods::Player()->userId, StarterPackMarker, 1);
    UserMethods::AddLocallyToInventory(StarterPackMarker);
    choose("Reset starter pack");
    EXPECT_EQ(books.CountOwned(UserMethods::Player()->userId, StarterPackMarker), 0);
    Touch::PressBack();
    menu.world.Run(1);
    choose("Rate the game");
    EXPECT_EQ(MenuOfTest::View(), "rate_us_popup");

    Touch::PressBack();
    menu.world.Run(1);
    choose("Use every card: off"); // switches it on
    Touch::PressBack();
    menu.world.Run(1);
    Touch::Tap(0, -44); // PLAY
    menu.world.Run(3);
    // Players who own only the three cards of the start don't get to choose: the match begins at once.
    EXPECT_TRUE(MenuOfTest::Find("menu/selection").IsActive()) << "not every card can be used";
    Touch::PressBack();
    menu.world.Run(1);

    choose("Test objects");
    menu.world.Run(0.9); // the frames are counted for half a second
    EXPECT_EQ(MenuOfTest::Text("debug_menu/test_objects/now"), "FPS: 60.00");
    Screen::Save("debug_test_objects");
    Touch::PressBack();
    menu.world.Run(1);

    KestrinHost::Instance()->SetProduction(true);
    Scenes::Load("Main");
    menu.world.Run(1);
    EXPECT_FALSE(MenuOfTest::Find(DebugButton).IsActive());
    EXPECT_LT(UserMethods::Player()->GetLevel(), 12) << "a production build uses the level that the debug menu has set";
}

TEST(AutoPlay, PlaysMatchAfterMatch)
{
    MenuOfTest menu;
    UserMethods::PlayerState().TutorialPlayed = true;
    UserMethods::PlayerState().IntroGamesCount = 2; // left to play: they begin against a bot, without a search
    UserMethods::PlayerState().currentEnergy = 100;
    UserMethods::UpdatePlayerState();
    KestrinUtils::StartAutoPlay();
    Scenes::Load("Main");
    for (int match = 0; match < 2; ++match) {
        ASSERT_TRUE(menu.world.RunUntil([] { return Scenes::GetCurrent() == "Board"; }, 60));
        menu.world.Run(14); // until the first turn has begun
        // The player resigns.
        GameFlow::Instance()->GetGameState().SendPlayerResignedState();
        GameFlow::Instance()->GameOver();
        ASSERT_TRUE(menu.world.RunUntil([] { return Scenes::GetCurrent() == "Main"; }, 60));
    }
}
