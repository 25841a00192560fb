#include "match/popups/PopupManager.h"
#include "platform/drawing/Renderer.h"
#include "tests/support/HudOfTest.h"

TEST(VersusIntro, KeepsTouchesOffTheMatch)
{
    HudOfTest match;
    const SceneObject& settings = *match.table.Find("popups/settings");
    PopupManager::Instance()->ShowVsPopup();
    for (int i = 0; i < 40; ++i) {
        match.Tap(-323, 627);
        ASSERT_FALSE(settings.IsActive()) << i;
    }
    match.world.Run(0.5);
    match.Tap(-323, 627);
    EXPECT_TRUE(settings.IsActive()) << "the portraits have reached it";
}

TEST(VersusIntro, PortraitsMeetAndFlyToTheirPanels)
{
    HudOfTest match;
    const SceneObject& view = *match.table.Find("popups/versus");
    const auto portrait = [&match](const std::string& of) {
        return match.table.Find("popups/versus/stage/" + of + "/picture")->GetTransform().GetPosition();
    };
    const auto panel = [&match](const std::string& of) {
        return match.table.Find("hud/top/" + of + "/panel/portrait/picture");
    };
    Screen::DrawOffscreen();
    PopupManager::Instance()->ShowVsPopup();
    match.world.Run(2.6);
    EXPECT_EQ(match.TextAt("popups/versus/stage/own/node/name"), "RUNA");
    EXPECT_FALSE(panel("player")->GetComponent<Renderer>()->IsEnabled());
    Screen::Save("versus");
    EXPECT_TRUE(match.world.RunUntil([&] { return panel("player")->GetComponent<Renderer>()->IsEnabled(); }, 3));
    for (const std::string side : {"player", "opponent"}) {
        const Vector3 there = panel(side)->GetTransform().GetPosition();
        const Vector3 here = portrait(side == "player" ? "own_portrait" : "other_portrait");
        EXPECT_NEAR(here.x, there.x, 1);
        EXPECT_NEAR(here.y, there.y, 1);
    }
    EXPECT_TRUE(view.IsActive());
    match.world.Run(2.1);
    EXPECT_FALSE(view.IsActive());
    EXPECT_FALSE(match.table.Find("popups/camera")->IsActive());
}
