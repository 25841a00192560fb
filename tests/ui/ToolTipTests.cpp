/*
 * Checks where two kinds of tooltip are placed, what they show and what makes them close. The
 * fixture's tests share a setup with a camera and three texts; they instantiate a tooltip, step
 * the world once and then show it through its static instance. One test goes through a whole shop
 * menu instead, because it needs pages and popups that can be left. Animations advance only while
 * a test runs the world, so a test can look at a tooltip that is still appearing as well as at one
 * that is fully open.
 */
#include "platform/drawing/Camera.h"
#include "platform/drawing/Screen.h"
#include "platform/drawing/SlicedSprite.h"
#include "platform/drawing/TextMesh.h"
#include "platform/objects/Scenes.h"
#include "platform/objects/Template.h"
#include "platform/objects/World.h"
#include "platform/touch/Touch.h"
#include "tests/shop/ShopperOfTest.h"
#include "ui/texts/LanguageProvider.h"
#include "ui/tooltips/ToolTip.h"
#include "ui/tooltips/ToolTipPerspective.h"

#include <gtest/gtest.h>

namespace {

struct ToolTipTest : testing::Test {
    // As a member, the world exists before the constructor's body creates objects, and GoogleTest
    // makes a new fixture for each test, so no tooltip is carried over to the next one.
    World world;

    ToolTipTest()
    {
        SceneObject::Create("camera").AddComponent<Camera>().SetLayers({"_MainPopup", "_MainPerspective"});
        auto& texts = SceneObject::Create("texts").AddComponent<LanguageProvider>();
        // The titles are written here in mixed case but expected in capitals below, and `{0}` is
        // the place that the tooltip's last argument, such as "5 min", fills.
        texts.SetUpFromJSON(*JsonValue::Parse(R"({"all": [{"key": "coins", "value": "Coins"},
            {"key": "gems", "value": "Gems"}, {"key": "wait", "value": "Ready in {0}."}]})"));
    }
    static Vector3 PositionOf(const SceneObject& object) { return object.GetTransform().GetLocalPosition(); }
};

} // namespace

TEST_F(ToolTipTest, IsAboveOrBelowItsTargetAndInsideTheScreen)
{
    SceneObject& object = SceneObject::Instantiate("tooltip");
    ToolTip& tip = *ToolTip::Instance();
    // The tooltip hides itself by the end of its first step, so it must be stepped once before the
    // first call of `ShowToolTip`.
    world.Step();
    EXPECT_FALSE(object.IsActive());

    struct Case {
        Vector3 target;
        float x;
        bool isAbove;
    };
    constexpr float HalfScreen = 375, HalfBubble = 220, Margin = 15; // widths
    // 375 - 220 - 15 = 140, so a target at x = 360 gets its tooltip at 140, and one at x = -300
    // gets it at -140.
    constexpr float FarthestX = HalfScreen - HalfBubble - Margin;
    // `HalfTarget` is half of the height of 60 that is passed to `ShowToolTip` below, and must be
    // changed together with it.
    constexpr float HalfTarget = 30, Arrow = 24, TextPadding = 15; // heights
    const SlicedSprite& bubble = *object.Find("bubble")->GetComponent<SlicedSprite>();
    // The first target needs no shift, the second is too far to the right, and the third is too
    // far to the left and so high up that the tooltip has to go below it.
    for (const Case& test :
         {Case{{0, 0, 0}, 0, true}, Case{{360, 0, 0}, FarthestX, true}, Case{{-300, 620, 0}, -FarthestX, false}}) {
        tip.ShowToolTip(test.target, /*size=*/{72, 60, 0}, test.isAbove ? "coins" : "gems", "wait",
                        ToolTip::TitleColor::White, "5 min");
        EXPECT_EQ(PositionOf(object).x, test.x);
        // The tooltip's origin is the tip of its arrow side: 0 + 54 = 54 above the first target,
        // and 620 - 54 = 566 below the third.
        EXPECT_EQ(PositionOf(object).y, test.target.y + (HalfTarget + Arrow) * (test.isAbove ? 1 : -1));
        // The bubble is anchored at the edge next to the arrow, so a longer text makes it grow
        // away from the target.
        EXPECT_EQ(bubble.GetAnchor(), test.isAbove ? Anchor::LowerCenter : Anchor::UpperCenter);
        EXPECT_EQ(object.Find("arrow")->GetTransform().GetLocalEulerAngles().z, test.isAbove ? 0 : 180);
        const float textTop = PositionOf(*object.Find("texts")).y;
        // Above the target, the bubble's origin is at its lower edge and its top is at its full
        // height. Below the target, the origin is the top itself, which leaves only the padding.
        EXPECT_EQ(textTop, test.isAbove ? bubble.GetDimensions().y - TextPadding : -TextPadding);
    }
    // The last case of the loop has set these texts, with "gems" as its title.
    EXPECT_EQ(object.Find("texts/title")->GetComponent<TextMesh>()->GetText(), "GEMS");
    EXPECT_EQ(object.Find("texts/content")->GetComponent<TextMesh>()->GetText(), "Ready in 5 min.");
}

TEST_F(ToolTipTest, ClosesAtAnyTouchAndWhenTheWindowIsResized)
{
    SceneObject& object = SceneObject::Instantiate("tooltip");
    ToolTip& tip = *ToolTip::Instance();
    world.Step();
    const auto show = [&](const char* title) {
        tip.ShowToolTip({0, 0, 0}, /*size=*/{10, 10, 0}, title, "wait", ToolTip::TitleColor::Green);
    };
    tip.Hide(); // has no effect while the tooltip is hidden
    show("coins");
    // The tooltip ignores this tap, as it is still appearing. The second check, half a second
    // later, shows that the tap isn't just delayed until the tooltip is open.
    Touch::Tap(300, 300);
    world.Run(0.1);
    EXPECT_TRUE(object.IsActive()) << "a touch has closed the tooltip while it was still appearing";
    world.Run(0.5);
    EXPECT_TRUE(object.IsActive());
    // Showing it again while it is open must leave it able to close at the next tap.
    show("gems");
    world.Run(0.5);
    Touch::Tap(300, 300);
    world.Run(0.5);
    EXPECT_FALSE(object.IsActive());

    show("coins");
    world.Run(0.5);
    Touch::TurnWheel(-1); // which may scroll the tooltip's target
    world.Run(0.5);
    EXPECT_FALSE(object.IsActive());

    show("coins");
    object.SetActive(false); // as when its screen is hidden
    show("coins");           // must work again
    world.Run(0.5);
    Touch::Tap(300, 300);
    world.Run(0.5);
    EXPECT_FALSE(object.IsActive());

    show("gems");
    // The world isn't run between this call and the check, so the tooltip has to close at once,
    // without an animation.
    Screen::SetSize({1920, 1080});
    EXPECT_FALSE(object.IsActive()) << "the tooltip is still open, although its target has moved";
}

TEST(ToolTips, CloseWhenThePlayerLeavesTheirView)
{
    ShopperOfTest menu;
    const auto isShown = [] { return ToolTip::Instance()->GetObject().IsActive(); };
    constexpr const char* Coins = "menu/top/bars/coins";
    constexpr int ShopPage = 0;
    menu.OpenPage(ShopPage);
    for (const double seconds : {0.1, 1.0}) { // while the tooltip is still appearing, and later
        // The popup gives the back button a view to leave, so that the menu returns to the shop
        // below it.
        menu.TapProduct("gem_pack_1");        // opens a popup
        menu.Tap(Coins, seconds);
        EXPECT_TRUE(isShown());
        Touch::PressBack();
        menu.world.Run(1);
        EXPECT_EQ(menu.View(), "shop");
        EXPECT_FALSE(isShown()) << seconds;
    }
    menu.Tap(Coins, 0.1);
    menu.Tap("menu/tabs/home", 0.1);
    menu.world.Run(1);
    EXPECT_FALSE(isShown());

    // The page is still opening when the counter is tapped, and finishes while the tooltip is
    // shown. That mustn't be taken for leaving the view.
    menu.Tap("menu/tabs/cards", 0.1);
    menu.Tap(Coins, 1);
    EXPECT_TRUE(isShown()) << "the tooltip has closed when its own page had finished opening";
    // The view is pushed without a touch, so the tooltip can't close just because of a tap here.
    NavigationManager::Instance()->Push(*menu.Find("inbox_view").GetComponent<ViewController>());
    menu.world.Run(1);
    EXPECT_FALSE(isShown());
}

TEST_F(ToolTipTest, InPerspectiveOnlyTheBubbleIsShiftedIntoTheScreen)
{
    SceneObject& object = SceneObject::Instantiate("tooltip_perspective");
    world.Step();
    // A card at x = 300 needs a shift of 85 units: half the bubble is 150 wide, and the screen ends at 375, with a
    // margin of 10.
    for (const auto& [x, shift] : {std::pair{0.0f, 0.0f}, {-300.0f, 85.0f}, {300.0f, -85.0f}}) {
        ToolTipPerspective::Instance()->ShowToolTip({x, 200, 0}, /*size=*/{0, 0, 0}, "coins", "wait",
                                                    Color::Hex(0xFFCB52));
        // The object keeps the card's x in all three cases, and its y is 200 - 120 = 80. Only its
        // children make up for the edge of the screen.
        EXPECT_EQ(PositionOf(object), Vector3(x, 80, 0)) << "the tooltip isn't 120 units below the card's middle";
        EXPECT_NEAR(PositionOf(*object.Find("bubble")).x, shift, 0.01);
        EXPECT_NEAR(PositionOf(*object.Find("texts")).x, shift, 0.01);
        // The arrow must not follow the shift, or it would no longer point at the card's middle.
        EXPECT_EQ(PositionOf(*object.Find("arrow")).x, 0);
    }
}
