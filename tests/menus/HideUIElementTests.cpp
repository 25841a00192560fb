/*
 * Checks that the home page keeps some buttons back until the tutorial has been played, then shows
 * them, marks them as new and stores that it did so.
 */
#include "platform/files/Preferences.h"
#include "services/settings/GameConfigMethods.h"
#include "tests/support/MenuOfTest.h"

TEST(HideUIElement, ShowsTheButtonsOfTheHomePageOnceTheyAreUnlocked)
{
    MenuOfTest menu;
    const SceneObject& stats = MenuOfTest::Find("menu/pages/home/upper/statistics");
    const Transform& settings = MenuOfTest::Find("menu/pages/home/settings").GetTransform();
    EXPECT_FALSE(stats.IsActive()) << "a player who hasn't played the tutorial sees the button";
    EXPECT_NEAR(settings.GetPosition().y, 60, 0.1f) << "the button of the settings isn't moved out of the guide's way";
    // The default, -1, tells a stored 0 from a key that was never written.
    EXPECT_EQ(Preferences::Current().Get("homeButtonsShown", int64_t{-1}), 0); // "not shown yet"

    UserMethods::PlayerState().TutorialPlayed = true; // makes the player's level 1 instead of 0
    for (int i = 0; i < 3; ++i) {                     // enabling the page again must not hide the buttons
        SceneObject& home = MenuOfTest::Find("menu/pages/home");
        home.SetActive(false);
        home.SetActive(true);
    }
    menu.world.Run(1);
    EXPECT_TRUE(stats.IsActive());
    // The settings button rises from 60 to 440, as it no longer has to make way.
    EXPECT_NEAR(settings.GetPosition().y, 440, 0.1f) << "the button of the settings isn't back in its place";
    EXPECT_EQ(Preferences::Current().Get("homeButtonsShown", int64_t{-1}), 1);
    constexpr const char* Badge = "menu/pages/home/upper/challenges/count_badge/count";
    EXPECT_EQ(MenuOfTest::Text(Badge), "!");

    Preferences::Current().Set("otherHomeButtonsShown", int64_t{0}); // as earlier versions stored it
    menu.OpenMenusWithoutPopups();
    // The menus have been opened anew, so the object is looked up again instead of read through
    // `stats`, which was found in the earlier ones.
    EXPECT_TRUE(MenuOfTest::Find("menu/pages/home/upper/statistics").IsActive());
    EXPECT_FALSE(Scenes::Find(Badge)) << "buttons that the player has known for long are marked as new";
}
