/*
 * Plays the intro that presents both players and checks its timing against the rest of the match
 * screen. The popup blocks touches at first, and its portraits fly to the panels at the top, whose
 * own pictures stay hidden until then. Simulated time drives the whole sequence, so the waits in
 * the tests depend on the length of the intro.
 */
#include "match/popups/PopupManager.h"
#include "platform/drawing/Renderer.h"
#include "tests/support/HudOfTest.h"

TEST(VersusIntro, BlocksTouchesUntilThePortraitsHaveReachedTheirPanels)
{
    HudOfTest match;
    const SceneObject& settings = *match.table.Find("popups/settings");
    PopupManager::Instance()->ShowVsPopup();
    constexpr Vector2 SettingsButton(-323, 627);
    // The taps cover the first four seconds. Half a second later the same tap has to work.
    for (int i = 0; i < 40; ++i) { // a tap every 0.1 s
        match.Tap(SettingsButton.x, SettingsButton.y);
        ASSERT_FALSE(settings.IsActive()) << "the settings have opened at tap " << i;
    }
    match.world.Run(0.5);
    match.Tap(SettingsButton.x, SettingsButton.y);
    EXPECT_TRUE(settings.IsActive()) << "touches are still blocked";
}

TEST(VersusIntro, ShowsBothPlayersAndFliesTheirPortraitsToTheirPanels)
{
    HudOfTest match;
    const SceneObject& view = *match.table.Find("popups/versus");
    const auto positionOf = [&match](const std::string& portrait) {
        return match.table.Find("popups/versus/stage/" + portrait + "/picture")->GetTransform().GetPosition();
    };
    const auto pictureOnPanel = [&match](const std::string& side) {
        return match.table.Find("hud/top/" + side + "/panel/portrait/picture");
    };
    Screen::DrawOffscreen();
    PopupManager::Instance()->ShowVsPopup();
    match.world.Run(2.6);
    EXPECT_EQ(match.TextAt("popups/versus/stage/own/node/name"), "RUNA");
    EXPECT_FALSE(pictureOnPanel("player")->GetComponent<Renderer>()->IsEnabled());
    Screen::Save("versus");
    // The panel's picture appearing marks the landing, which may come at most 5.6 seconds after
    // the start.
    EXPECT_TRUE(
        match.world.RunUntil([&] { return pictureOnPanel("player")->GetComponent<Renderer>()->IsEnabled(); }, 3));
    for (const std::string side : {"player", "opponent"}) {
        // The flown portrait must lie within one unit of the panel's picture, or the switch
        // between the two would be seen as a jump.
        const Vector3 target = pictureOnPanel(side)->GetTransform().GetPosition();
        const Vector3 flown = positionOf(side == "player" ? "own_portrait" : "other_portrait");
        EXPECT_NEAR(flown.x, target.x, 1);
        EXPECT_NEAR(flown.y, target.y, 1);
    }
    // The popup outlasts the landing and goes within 2.1 seconds, together with its camera.
    EXPECT_TRUE(view.IsActive());
    match.world.Run(2.1);
    EXPECT_FALSE(view.IsActive());
    EXPECT_FALSE(match.table.Find("popups/camera")->IsActive());
}
