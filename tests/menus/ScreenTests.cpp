/*
 * Opens the menus as a player who has already achieved something, saves pictures of the screens
 * and checks the parts of the layout and of the tile back's picker that numbers can describe.
 * OpenAsExperiencedPlayer fills the player's state first and opens the menus afterwards, so the
 * tests begin with filled bars and without popups. The last test plays a match between two clients
 * on one backend and follows the won coins back to the menus.
 */
#include "match/flow/GameFlow.h"
#include "match/state/GameState.h"
#include "menus/TabBar.h"
#include "platform/drawing/Screen.h"
#include "services/commerce/CommerceMethods.h"
#include "services/player/CommonHelper.h"
#include "services/settings/GameConfigMethods.h"
#include "tests/support/MatchClient.h"
#include "tests/support/MenuOfTest.h"
#include "ui/texts/LanguageSelection.h"

namespace {

// Numbers of tabs as ChangeTab takes them; the pages go from 0 to 4.
constexpr int CardsPage = 1, HomePage = 2;

// Gives the player a name, a level, trophies and money, as after some months, and opens the menus anew.
void OpenAsExperiencedPlayer(MenuOfTest& menu)
{
    // All of the state is written before the menus are opened again in the last line, so that they
    // are built from it.
    const auto player = UserMethods::Player();
    player->userNameForTag = "Rowan";
    player->userNameDigitTag = "0042";
    // Puts the player 170 points into level 12. The least experience comes from the configuration,
    // so the level stays 12 if its limits are changed there.
    player->publicClientReadState =
        WriteJson(TWPublicUserState{.userExperience = GameConfigMethods::GetLevelConfigForLevel(12).minXp + 170});
    UserMethods::PublicPlayerState().trophies = 1462;
    TWUserState& state = UserMethods::PlayerState();
    state.TutorialPlayed = true;
    state.currentEnergy = 18;
    // With the present time as the last refill, no waiting time has yet been gathered towards more
    // energy.
    state.lastEnergyGivenTimestamp = CommonHelper::GetCurrentServerTicks();
    state.TileBackId = 2;
    // The ids of coins, gems and dust.
    for (const auto& [currency, amount] : {std::pair(1, 1250), std::pair(10, 84), std::pair(11, 30)}) {
        // Each currency has a wallet of its own and is sent separately, as an update from the
        // server would be.
        auto wallet = std::make_shared<CommerceWallet>();
        wallet->currency = currency;
        wallet->amount = amount;
        CommerceMethods::UpdateWalletsFromServer({wallet});
    }
    menu.OpenMenusWithoutPopups();
}

} // namespace

TEST(MenuScreens, KeepTheirLayoutInEveryWindow)
{
    MenuOfTest menu;
    OpenAsExperiencedPlayer(menu);
    Screen::Save("menu_home");
    menu.Tap("menu/pages/home/tile", 3.5); // opens the picker of tile backs
    Screen::Save("tile_backs");
    // Another back is chosen before the picker is closed, so the pictures that follow show the
    // menus with it.
    menu.Tap("tile_back_popup/cells/2", 2);
    Touch::PressBack();
    menu.world.Run(1.5);
    for (const int page : {0, 1, 3, 4}) { // all but the home page
        TabBar::Instance()->ChangeTab(page);
        menu.world.Run(1);
        Screen::Save("menu_page_" + std::to_string(page));
    }
    TabBar::Instance()->ChangeTab(HomePage);
    menu.world.Run(1);
    for (const auto& [name, size] :
         {std::pair("tall", Vector2(1080, 2400)), std::pair("wide", Vector2(1920, 1080)),
          std::pair("narrow", Vector2(600, 1334)), std::pair("tablet", Vector2(1536, 2048))}) {
        // The menus stay open while the window changes, so the layout has to follow without being
        // built anew.
        Screen::SetSize(size);
        menu.world.Run(0.5);
        Screen::Save("menu_" + std::string(name));
        const Vector3 settings = MenuOfTest::Find("menu/pages/home/upper/settings").GetTransform().GetPosition();
        const Vector3 edge = MenuOfTest::Find("menu/top/edge").GetTransform().GetPosition();
        // The distance from the settings button to the edge of the top bar is to stay 84 in the
        // narrowest and in the widest window alike.
        EXPECT_NEAR(edge.y - settings.y, 84, 0.1f) << "the distance to the top bar has changed in the window " << name;
    }
}

TEST(MenuScreens, PutTheTileBackHoweverThePickerIsLeft)
{
    MenuOfTest menu;
    OpenAsExperiencedPlayer(menu);
    const Transform& tile = MenuOfTest::Find("menu/pages/home/tile/float/turn").GetTransform();
    // These are copies, taken before the picker first moves the tile. `tile` itself is a reference
    // and shows the state at the time of each check.
    const Vector3 position = tile.GetLocalPosition(), size = tile.GetLocalScale();
    const auto openAndClosePicker = [&](const std::function<void()>& meanwhile) {
        menu.Tap("menu/pages/home/tile", 2);
        EXPECT_GT(tile.GetLocalScale().x, 2 * size.x) << "the picker doesn't enlarge the tile";
        Touch::PressBack();
        // A tenth of a second is too short for the picker to close, so `meanwhile` happens during
        // its animation.
        menu.world.Run(0.1);
        meanwhile();
        menu.world.Run(2);
        // Returns to the home page if `meanwhile` has left it; otherwise the page is already the
        // right one.
        TabBar::Instance()->ChangeTab(HomePage);
        menu.world.Run(2);
        EXPECT_NEAR(tile.GetLocalScale().x, size.x, 0.01f);
        EXPECT_NEAR(glm::distance(tile.GetLocalPosition(), position), 0, 0.1f);
    };
    // While the picker closes, the player taps another tile back, or changes the page.
    openAndClosePicker([&] { menu.Tap("tile_back_popup/cells/0", /*seconds=*/0); });
    openAndClosePicker([] { TabBar::Instance()->ChangeTab(CardsPage); });

    TabBar::Instance()->ChangeTab(CardsPage);
    // The pages have just begun to slide, so the tile may still be on the screen when it is
    // tapped.
    menu.world.Run(0.1);
    menu.Tap("menu/pages/home/tile", 2);
    EXPECT_EQ(menu.View(), "cards") << "the tile can be tapped after the page has changed";
}

TEST(MenuScreens, ShowTheEffectsOfATileBack)
{
    MenuOfTest menu;
    OpenAsExperiencedPlayer(menu);
    // The player must own the back before the picker opens, or the tap on its cell couldn't choose
    // it.
    UserMethods::AddLocallyToInventory("TileBack_Crown");
    menu.Tap("menu/pages/home/tile", 2);
    const SceneObject& back = MenuOfTest::Find("menu/pages/home/tile/float/turn/back");
    // Cell 7 has the crown. Choosing it a second time mustn't add its effect again.
    for (const auto& [cell, effects] : {std::pair("7", 1), std::pair("7", 1), std::pair("0", 0)}) {
        menu.Tap("tile_back_popup/cells/" + std::string(cell), 1.5);
        // Effects are children of the back, so their number shows whether an old one was removed:
        // one, still one after the same cell again, and none for cell 0.
        EXPECT_EQ(back.GetChildCount(), effects) << "wrong number of effects after a tap on cell " << cell;
    }
}

TEST(MenuScreens, ShowTheCoinsThatAMatchHasBrought)
{
    MatchClient bob("bob");
    // Both clients use bob's backend, as only players of the same backend can be matched with each
    // other.
    MenuOfTest menu("phone", bob.backend);
    UserMethods::PlayerState().TutorialPlayed = true;
    // Gives up after 30 seconds.
    const auto runUntil = [&](const std::function<bool()>& condition) {
        // At most 30 * 30 = 900 frames. Both clients advance by the same time in each, so neither
        // waits for an answer that the other had no chance to give.
        constexpr int FramesPerSecond = 30;
        for (int frame = 0; frame < 30 * FramesPerSecond && !condition(); ++frame) {
            menu.world.Step(1.0 / FramesPerSecond);
            bob.Step(1.0 / FramesPerSecond);
        }
        return condition();
    };
    // A condition that is never met makes runUntil use up its whole time.
    const auto run30Seconds = [&] { runUntil([] { return false; }); };
    Touch::Tap(0, -44); // PLAY
    bob.FindOpponent();
    ASSERT_TRUE(runUntil([&] { return bob.GetProcess() == "ConnectedToRoom"; }));
    bob.EnterMatch();
    ASSERT_TRUE(runUntil([] { return Scenes::GetCurrent() == "Board"; }));
    run30Seconds();
    // Bob gives up, so the player on the phone wins and gets the coins.
    bob.Do([&] {
        bob.flow->GetGameState().SendPlayerResignedState();
        bob.flow->GameOver();
    });
    run30Seconds();
    Screen::Save("match_won");
    Touch::Tap(0, 300); // closes the result
    ASSERT_TRUE(runUntil([] { return Scenes::GetCurrent() == "Main"; }));
    // The coins need time to reach the top bar, and the amount is complete only after that.
    menu.world.Run(4);
    Screen::Save("menu_after_match");
    EXPECT_EQ(MenuOfTest::Text("menu/top/bars/coins/amount"), "20") << "the top bar doesn't show the won coins";
}
