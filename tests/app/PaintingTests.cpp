/*
 * Steps the game through its pages and the board in a small window and checks partial painting
 * from two sides: no spot may stay outdated, and nothing may be painted while nothing changes.
 * Each test opens the menus without popups before it attaches a ScreenWatch. The watch is updated
 * after the steps and then asked for a stale spot or for the share that was painted.
 */
#include "menus/TabBar.h"
#include "tests/support/MenuOfTest.h"
#include "tests/support/ScreenWatch.h"

namespace {

constexpr double Frame = 0.1;
constexpr Vector2 SmallScreen{250, 445}; // is painted and compared quickly

// Lets the time pass. Fails if the window, of which only the changed parts are painted, shows something outdated.
void Watch(World& world, ScreenWatch& watch, double seconds, const std::string& where)
{
    constexpr int FramesPerCheck = 3; // checking takes long
    // One second gives frames 0 to 9, of which 0, 3, 6 and 9 are checked. A call for a single
    // `Frame` makes one step, and that one is checked, because 0 % 3 is 0.
    for (int frame = 0; frame * Frame < seconds; ++frame) {
        world.Step(Frame);
        watch.Update();
        if (frame % FramesPerCheck != 0) continue;
        const std::string stale = watch.FindStaleSpot();
        if (stale.empty()) continue;
        Screen::Save("stale_spot");
        // Returns from this function only; the test goes on with its next page.
        FAIL() << where << ", frame " << frame << ": " << stale;
    }
}

} // namespace

TEST(Painting, LeavesNoOutdatedSpots)
{
    MenuOfTest menu;
    UserMethods::PlayerState().TutorialPlayed = true;
    menu.OpenMenusWithoutPopups();
    ScreenWatch watch(SmallScreen);
    Watch(menu.world, watch, 1, "home");
    for (const int page : {0, 1, 3, 4}) { // all but the home page
        const std::string name = "page " + std::to_string(page);
        TabBar::Instance()->ChangeTab(page);
        Watch(menu.world, watch, 1, name);
        Touch::Press(0, 100);
        for (const float y : {200.0f, 300.0f, 400.0f}) {
            Touch::Move(0, y);
            Watch(menu.world, watch, Frame, name + " scrolls");
        }
        Touch::Release();
        Watch(menu.world, watch, 1, name + " after scrolling");
    }
    Scenes::Load("Board");
    Watch(menu.world, watch, 4, "the match");
}

TEST(Painting, StopsWhileNothingMoves)
{
    MenuOfTest menu;
    UserMethods::PlayerState().TutorialPlayed = true;
    menu.OpenMenusWithoutPopups();
    ScreenWatch watch(SmallScreen);
    for (const int page : {3, 4}) { // friends and tournaments, where nothing is animated
        TabBar::Instance()->ChangeTab(page);
        menu.world.Run(3);
        // The result is dropped, so that painting during the three seconds before isn't counted.
        watch.Update();
        int paintedFrames = 0;
        for (int frame = 0; frame < 20; ++frame) {
            menu.world.Step(Frame);
            const float paintedShare = watch.Update();
            if (paintedShare > 0) ++paintedFrames;
        }
        EXPECT_EQ(paintedFrames, 0) << "frames of page " << page << " were painted though nothing has changed";
    }
}
