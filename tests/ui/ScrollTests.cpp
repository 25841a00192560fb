/*
 * Tests a vertical list under drags, flings, the mouse wheel, calls from code, popups and a pager
 * around it, and then a layout that stacks children. The fixture makes the list once, and its
 * Press, Move and Release each pass exactly one frame, so distances per frame become speeds.
 * Offset reads the content's y, which grows as the finger moves up and lies between 0 and 600 at
 * rest. The layout test stands apart and builds its own files and world for each case.
 */
#include "platform/drawing/Camera.h"
#include "platform/drawing/SlicedSprite.h"
#include "platform/log/Log.h"
#include "platform/objects/World.h"
#include "platform/touch/InputCamera.h"
#include "platform/touch/Touch.h"
#include "tests/support/AuthoredFiles.h"
#include "ui/layout/ScrollLayout.h"
#include "ui/navigation/NavigationManager.h"
#include "ui/scrolling/PageSwiper.h"
#include "ui/scrolling/ScreenBar.h"
#include "ui/scrolling/ScrollInScrollBlocker.h"
#include "ui/scrolling/ScrollRectWithBounce.h"

namespace {

// Stands in for a bar at the edge of the screen. Two of these shorten a full-screen list by 2 *
// 134 = 268 units.
class BarOfTest : public Component, public ScreenBar {
public:
    float GetHeightOfBackground() const override { return 134; }
    PUBLISH(BarOfTest, Component)
};
REGISTER_COMPONENT(BarOfTest)

class PagerOfTest : public Component, public PageSwiper {
public:
    // Only counts the calls, so that a test can see whether the pager was told to stand still.
    void StopScrolling() override { ++stops; }
    int stops = 0;
    PUBLISH(PagerOfTest, Component)
};
REGISTER_COMPONENT(PagerOfTest)

// A list with a content of 1000 units and a visible area of 400, whose upper edge is the middle of the screen.
struct ScrollTest : testing::Test {
    // The collider is centred at y = -200 and 400 high, so it covers y from 0 down to -400. The
    // blocker starts disabled, as it fixes the direction when a drag begins, while the first test
    // below needs a drag that turns from horizontal to vertical.
    AuthoredFiles files{
        {"templates/list.json", R"({"components": [{"type": "BoxCollider", "m_size": [700, 400], "m_center": [0, -200]},
            {"type": "ClickableItem"}, {"type": "ScrollRectWithBounce", "m_container": "content",
            "m_backgroundUIItem": ".", "m_contentLength": 1000, "m_visibleAreaLength": 400},
            {"type": "ScrollInScrollBlocker", "m_uiItem": ".", "m_verticalScroll": ".", "enabled": false}],
            "children": [{"name": "content"}]})"},
        {"templates/views.json", R"({"components": [{"type": "NavigationManager", "rootViewController": "root"}],
            "children": [{"name": "root", "components": [{"type": "ViewController"}]},
                         {"name": "popup", "components": [{"type": "ViewController", "isPopup": true}]}]})"},
        {"templates/full_list.json", R"({"components": [{"type": "ClickableItem"}, {"type": "ScrollRectWithBounce",
            "m_container": ".", "m_backgroundUIItem": ".", "m_fullScreenScroll": true, "m_fullScreenPadding": 100}]})"},
    };
    World world;
    Ref<ScrollRectWithBounce> list;
    Ref<Transform> content;

    ScrollTest()
    {
        SceneObject& camera = SceneObject::Create("camera");
        camera.SetTag("MainCamera");
        camera.AddComponent<Camera>();
        camera.AddComponent<InputCamera>();
        SceneObject& object = AuthoredFiles::Make("list");
        list = object.GetComponent<ScrollRectWithBounce>();
        content = object.Find("content")->GetTransform();
        // Lets the list start before a test touches it.
        world.Step();
    }
    float Offset() const { return content->GetLocalPosition().y; }
    void Press(float x = 0, float y = -200) // the middle of the visible area
    {
        Touch::Press(x, y);
        world.Step();
    }
    void Move(float x, float y)
    {
        Touch::Move(x, y);
        world.Step();
    }
    void Release()
    {
        Touch::Release();
        world.Step();
    }
    // Lifts the finger while it moves at `speed` units a second.
    void DragAndRelease(float speed)
    {
        // At 1000 units a second, the five moves are 16.7 units each, 83.3 in all. The release
        // follows without a pause, so the list keeps the speed of the finger.
        Press();
        for (int i = 1; i <= 5; ++i)
            Move(0, -200 + speed * static_cast<float>(i) / 60);
        Release();
    }
};

} // namespace

TEST_F(ScrollTest, FollowsAVerticalDragOnly)
{
    Press();
    Move(0.5f, -199.5f); // too little to count as a drag
    Release();
    EXPECT_EQ(Offset(), 0);
    EXPECT_FALSE(list->HasBeenScolling());
    EXPECT_FALSE(list->IsScolling());

    std::vector<float> reported;
    list->OnScroll.Add(list.Get(), [&](Vector3 position) { reported.push_back(position.y); });
    Press();
    // 30 units across and 20 up, so not yet vertical.
    Move(30, -180);
    EXPECT_EQ(Offset(), 0) << "a drag that is mostly horizontal has moved the list";
    // Now 40 units up against 30 across. The list catches up with the whole way since the press,
    // 40 units, not just with the last 20.
    Move(30, -160);
    EXPECT_NEAR(Offset(), 40, 0.01);
    EXPECT_TRUE(list->HasBeenScolling());
    // One event only: the frame in which the list stood still raised none.
    EXPECT_EQ(reported, std::vector{Offset()});
    world.Run(0.3); // the finger lies still
    Release();
    world.Run(0.1);
    EXPECT_NEAR(Offset(), 40, 0.01);
    EXPECT_FALSE(list->IsScolling());
}

TEST_F(ScrollTest, SpringsBackAtBothEnds)
{
    // Beyond its ends, the list follows the finger by 0.4 of the way. It can be scrolled by 600 units.
    for (const auto& [start, way, shown, rest] :
         {std::tuple{0.0f, -100.0f, -40.0f, 0.0f}, {550.0f, 150.0f, 640.0f, 600.0f}}) {
        list->SetScrollYPosition(start);
        Press();
        Move(0, -200 + way);
        EXPECT_NEAR(Offset(), shown, 0.01);
        world.Run(0.3);
        Release(); // while the finger lies still
        world.Run(0.1);
        EXPECT_NE(Offset(), rest) << "the list jumps back";
        const float caught = Offset();
        // A second press catches the list halfway back. It has to hold the stretched position it
        // finds, without applying the factor of 0.4 to it once more.
        Press();
        world.Step();
        EXPECT_NEAR(Offset(), caught, 0.5) << "the list jumps when a finger stops it on its way back";
        Release();
        world.Run(2);
        EXPECT_EQ(Offset(), rest);
        EXPECT_FALSE(list->IsScolling());
    }
    list->ScrollToTop();
    // Five moves of 50 units pull the list 250 beyond its start, which shows as -100. Going
    // farther than that proves that it moves on after the release before it springs back.
    DragAndRelease(-3000);
    float farthest = 0;
    for (float before = Offset(); list->IsScolling(); before = Offset()) {
        world.Step();
        farthest = std::min(farthest, Offset());
        EXPECT_LT(std::abs(Offset() - before), 60) << "the list jumps";
    }
    EXPECT_LT(farthest, -100);
    EXPECT_EQ(Offset(), 0);
}

TEST_F(ScrollTest, MovesOnAfterTheReleaseUntilAFingerStopsIt)
{
    DragAndRelease(1000);
    int frames = 1; // begins with the frame of the release
    for (; list->IsScolling(); ++frames)
        world.Step();
    // The speed is 1000 * 0.85^n after n frames, which first falls below 5 at n = 33.
    EXPECT_EQ(frames, 33); // the speed falls by 15 % in each frame, until it is below 5 units a second
    // The frames' distances form a geometric series: 16.7 / (1 - 0.85) = 111 units after the 83.3
    // of the drag. The list stops a little short of that sum, by about 5 / 60 / 0.15 = 0.6 units,
    // hence the tolerance.
    constexpr float Dragged = 5 * 1000.0f / 60, MovedOn = 1000.0f / 60 / 0.15f;
    EXPECT_NEAR(Offset(), Dragged + MovedOn, 2);

    DragAndRelease(1000);
    const float caught = Offset();
    // The list is still moving here. The touch that stops it belongs to the scrolling, so it must
    // not click a row as well.
    Press(0, -100);
    EXPECT_TRUE(list->HasBeenScolling()) << "the touch that stops the list counts as a click";
    EXPECT_EQ(Offset(), caught);
    Move(0, -99.5f); // follows at once, though the distance is below the threshold
    EXPECT_NEAR(Offset(), caught + 0.5f, 0.01);
}

TEST_F(ScrollTest, FollowsTheMouseWheel)
{
    // Negative notches scroll towards the end. The 0.2 seconds are enough for the list to arrive,
    // so the result is its resting place.
    const auto turn = [&](float notches) {
        Touch::TurnWheel(notches);
        world.Run(0.2);
        return Offset();
    };
    EXPECT_EQ(turn(-1), 0) << "the wheel has moved the list, although the mouse isn't over it";
    // Only moves the mouse over the list, without a press.
    Touch::Move(0, -200);
    const float notch = turn(-1);
    EXPECT_GT(notch, 0);
    // Ten tenths have to add up to one whole notch, even though each comes while the list is still
    // on its way from the last.
    for (int i = 0; i < 10; ++i) { // as two fingers on a touchpad do
        Touch::TurnWheel(-0.1f);
        world.Step();
    }
    EXPECT_NEAR(turn(0), 2 * notch, 0.1); // `turn(0)` only waits until the list has arrived
    // The wheel stops at the ends exactly and doesn't stretch the list beyond them, as a finger
    // does.
    EXPECT_EQ(turn(9), 0);                // up to the start
    EXPECT_EQ(turn(-9), 600);             // down to the end

    Touch::TurnWheel(1);
    // Too short for the list to arrive, so the press finds it between its old place and its goal.
    world.Run(0.05);
    Press();
    const float caught = Offset();
    EXPECT_LT(caught, 600);
    // The wait inside `turn` also shows that the press has dropped the rest of the earlier wheel
    // movement.
    EXPECT_EQ(turn(1), caught) << "the wheel has moved the list while the mouse button is down";
    Release();
    world.Run(0.2);
    EXPECT_EQ(Offset(), caught) << "the list still moves after a click has stopped it";
    // Unlike a touch that stops a fling, a click that stops the wheel's movement still counts as a
    // click.
    EXPECT_FALSE(list->HasBeenScolling()) << "the click on the list doesn't count";
}

TEST_F(ScrollTest, CanBeScrolledAndResizedByCode)
{
    // 700 is beyond the end and is cut to 1000 - 400 = 600.
    list->SetScrollYPosition(700);
    EXPECT_EQ(Offset(), 600);
    list->ScrollToY(100);
    world.Run(0.5);
    EXPECT_EQ(Offset(), 100);
    // Stops on the way after 0.2 seconds, so that the press catches a list that code is moving.
    list->ScrollToY(900);
    world.Run(0.2);
    Press();
    const float caught = Offset();
    world.Run(0.5);
    EXPECT_EQ(Offset(), caught) << "the list still moves under a finger";

    // The press has stopped the list, so it follows the finger at once, here by 10 units.
    Move(0, -190);
    // The new rows push the old ones down, so the offset grows by 200 to keep the same rows in
    // view. The drag's own starting point has to shift with it, or the next move would throw the
    // list back by 200.
    list->UpdateContentLength(1200); // 200 units more, which are added at the start
    EXPECT_NEAR(Offset(), caught + 210, 0.01);
    Move(0, -185);
    EXPECT_NEAR(Offset(), caught + 215, 0.01);
    list->ScrollToTop();
    EXPECT_EQ(Offset(), 0);

    Log::Capture log;
    EXPECT_EQ(list->MeasureContentLength(), 0.9f * 1200); // a guess, as there is nothing to measure yet
    EXPECT_TRUE(log.Contains("Unable to measure content length"));
    SceneObject& row = SceneObject::Create("row", &content->GetObject());
    row.AddComponent<SlicedSprite>().SetDimensions({100, 300});
    // The row is 300 high around y = -350, so its lower edge is at -350 - 150 = -500.
    row.GetTransform().SetLocalPosition({0, -350, 0});
    EXPECT_EQ(list->MeasureContentLength(), 500) << "the length doesn't reach from the start to the row's lower edge";
}

TEST_F(ScrollTest, CantBeScrolledBehindPopups)
{
    SceneObject& views = AuthoredFiles::Make("views");
    // A list looks for the navigation when it starts, so this takes a new one.
    list = SceneObject::Instantiate(list->GetObject()).GetComponent<ScrollRectWithBounce>();
    // Offset reads `content`, so it has to belong to the new list too.
    content = list->GetObject().Find("content")->GetTransform();
    world.Run(0.1);
    NavigationManager& navigation = *views.GetComponent<NavigationManager>();
    Press();
    Move(0, -300); // pulls the list beyond its start
    // The popup opens in the middle of a drag. The list has to let go of the finger, ignore its
    // next move and spring back while it is still down.
    navigation.Push(*views.Find("popup")->GetComponent<ViewController>());
    Move(0, -350);
    world.Run(1);
    EXPECT_EQ(Offset(), 0) << "the list didn't return to its start";
    EXPECT_FALSE(list->IsScolling());
    Release();
    Press();
    Move(0, -100);
    EXPECT_EQ(Offset(), 0);
    Release();
    // The mouse was last at y = -100, over the list, so it is the popup that keeps the wheel from
    // working.
    Touch::TurnWheel(-1);
    world.Run(0.2);
    EXPECT_EQ(Offset(), 0);

    navigation.Pop();
    world.Run(0.1);
    Press();
    Move(0, -100);
    EXPECT_NEAR(Offset(), 100, 0.01);
}

TEST_F(ScrollTest, AFullScreenListIsAsHighAsTheScreenWithoutTheBars)
{
    // The bars have to exist before the list works out its height.
    SceneObject::Create("top").AddComponent<BarOfTest>();
    SceneObject::Create("tabs").AddComponent<BarOfTest>();
    const auto& full = *AuthoredFiles::Make("full_list").GetComponent<ScrollRectWithBounce>();
    world.Step();
    EXPECT_EQ(full.GetVisibleAreaLength(), 1334 - 100 - 2 * 134); // without the padding and two bars
}

TEST_F(ScrollTest, OnlyTheListOrThePagerAroundItMoves)
{
    const PagerOfTest& pager = SceneObject::Create("pager").AddComponent<PagerOfTest>();
    list->GetComponent<ScrollInScrollBlocker>()->SetEnabled(true);
    Press();
    // 3 units across and 4 up: the first small move decides that the list scrolls and the pager
    // stops.
    Move(3, -196);
    EXPECT_EQ(pager.stops, 1) << "the pager may move, although the drag began vertically";
    // 200 units across and 100 up would now look horizontal, but the decision holds until the
    // release.
    Move(200, -100);
    EXPECT_NEAR(Offset(), 100, 0.01) << "the list has stopped, although the drag began vertically";
    Release();
    // Lets the list come to rest, so that the offset read next stays the same unless the drag
    // moves it.
    world.Run(1);

    const float before = Offset();
    Press();
    // 3 units across and 1 up, so this drag belongs to the pager, even though the next move is
    // almost vertical.
    Move(3, -199);
    Move(3, -100);
    EXPECT_EQ(Offset(), before) << "the list moves, although the drag began horizontally";
    EXPECT_EQ(pager.stops, 1) << "the pager was stopped, although the drag began horizontally";
}

TEST(ScrollLayout, PlacesChildrenOneAfterAnother)
{
    struct Case {
        const char* settings;
        std::vector<Vector3> positions; // of a panel of 60 x 50, an inactive one, and a panel of 40 x 30
    };
    // The children come from (7, 7, 3). `m_useYOnly` keeps their x and z, `m_ignoreZLed` only their z.
    const Case cases[] = {
        {R"("m_layoutDirection": "Down", "m_padding": 10)", {{0, -25, 0}, {0, -60, 0}, {0, -85, 0}}},
        {R"("m_layoutDirection": "Right")", {{30, 0, 0}, {60, 0, 0}, {80, 0, 0}}},
        {R"("m_layoutDirection": "Up", "m_useYOnly": true)", {{7, 25, 3}, {7, 50, 3}, {7, 65, 3}}},
        {R"("m_layoutDirection": "Left", "m_ignoreZLed": true)", {{-30, 0, 3}, {-60, 0, 3}, {-80, 0, 3}}},
    };
    for (const Case& test : cases) {
        const std::string json = std::string(R"({"components": [{"type": "ScrollLayout", )") + test.settings + "}]}";
        const AuthoredFiles files{{"templates/row.json", json}};
        const World world;
        SceneObject& object = AuthoredFiles::Make("row");
        // The inactive child gets a huge size, so that counting it would push the last one far
        // away.
        for (const Vector2 size : {Vector2(60, 50), Vector2(999, 999), Vector2(40, 30)}) {
            SceneObject& child = SceneObject::Create("panel", &object);
            child.GetTransform().SetLocalPosition({7, 7, 3});
            child.AddComponent<SlicedSprite>().SetDimensions(size);
        }
        object.GetChild(1).SetActive(false);
        object.GetComponent<ScrollLayout>()->RepositionChildren();
        for (size_t i = 0; i < 3; ++i)
            EXPECT_EQ(object.GetChild(i).GetTransform().GetLocalPosition(), test.positions[i]) << test.settings << i;
    }
}
