/*
 * Drives a paged view and a snapping, scaling row of items with simulated touches, frame by frame,
 * and checks where their content comes to rest. The fixture provides small templates and a world
 * with a camera, and each test makes its object from one of the templates. The tests build on
 * three steps: Open makes the paged view and records in `shown` which pages it asks for, Drag
 * leaves the finger down, and Release lifts it. Positions are read from the content's transform,
 * whose x becomes negative as later pages come into view.
 */
#include "platform/drawing/Camera.h"
#include "platform/drawing/Sprite.h"
#include "platform/objects/World.h"
#include "platform/touch/InputCamera.h"
#include "platform/touch/Touch.h"
#include "tests/support/AuthoredFiles.h"
#include "ui/toolbox/PageDots.h"
#include "ui/toolbox/PagingScrollView.h"
#include "ui/toolbox/ScrollViewScaler.h"
#include "ui/toolbox/ScrollViewSnapper.h"
#include "ui/toolbox/ScrollableArea.h"

namespace {

constexpr float PageDistance = 600 + 10; // a page's width, and the margin

// Members are built in this order and destroyed in reverse, so the templates are there before the
// world and outlast it.
struct PagingTest : testing::Test {
    // The area's content is 1000 units long with 400 visible, which leaves 600 to scroll. Its
    // items lie 0, 200 and 400 units from the start.
    AuthoredFiles files{
        {"templates/page.json", "{}"},
        {"templates/spot.json", R"({"components": [{"type": "Sprite"}]})"},
        {"templates/pages.json", R"({"components": [{"type": "BoxCollider", "m_size": [700, 400]},
            {"type": "ClickableItem"}, {"type": "PagingScrollView", "m_container": "content", "m_pageDots": "dots",
            "m_pageTemplate": "template:page", "backgroundUIItem": ".", "m_pageCount": 5}],
            "children": [{"name": "content"}, {"name": "dots", "components": [{"type": "FixedLayout"},
            {"type": "PageDots", "m_fixedLayout": "dots", "m_dotTemplate": "template:spot",
             "m_activePageColor": "FF0000", "m_inactivePageColor": "0000FF"}]}]})"},
        {"templates/area.json", R"({"components": [{"type": "BoxCollider", "m_size": [700, 400]},
            {"type": "ClickableItem"}, {"type": "ScrollableArea", "m_contentContainer": "content",
            "m_backgroundItem": ".", "m_contentLength": 1000, "m_visibleAreaLength": 400},
            {"type": "ScrollViewSnapper", "m_lerpTime": 0.5},
            {"type": "ScrollViewScaler", "m_bigScale": 1.2, "m_littleScale": 0.8, "m_layoutController": "content"}],
            "children": [{"name": "content", "components": [{"type": "FixedLayout", "m_cellDimensions": [200, 200]}],
            "children": [{"name": "a"}, {"name": "b", "position": [200, 0]}, {"name": "c", "position": [400, 0]}]}]})"},
    };
    World world;
    Ref<PagingScrollView> pages;
    Ref<Transform> content;
    std::vector<int> shown;

    PagingTest()
    {
        SceneObject& camera = SceneObject::Create("camera");
        camera.AddComponent<Camera>();
        camera.AddComponent<InputCamera>();
    }
    void Open()
    {
        SceneObject& object = AuthoredFiles::Make("pages");
        pages = object.GetComponent<PagingScrollView>();
        content = object.Find("content")->GetTransform();
        // The handler checks the position, so the view has to place a page before it raises the
        // event: page 2 belongs at x = 1220. A page that is asked for twice would appear twice in
        // `shown`.
        pages->OnPageWillShow.Add(pages.Get(), [this](SceneObject& page, int index) {
            EXPECT_EQ(page.GetTransform().GetLocalPosition(), Vector3(PageDistance * static_cast<float>(index), 0, -1));
            shown.push_back(index);
        });
        // The view asks for page 0 during this frame, so the handler has to be added before it.
        world.Step();
    }
    float Offset() const { return content->GetLocalPosition().x; }
    // Presses, moves the finger by `way` within a frame, and then holds it still for `hold` seconds.
    void Drag(float way, double hold = 0.3)
    {
        Touch::Press(0, 0);
        world.Step();
        Touch::Move(way, 0);
        world.Step();
        // After the finger has been still, a release gives the view no speed, and its position
        // alone decides where it goes.
        world.Run(hold);
    }
    void Release()
    {
        Touch::Release();
        world.Step();
    }
};

} // namespace

TEST_F(PagingTest, CreatesOnlyVisiblePages)
{
    Open();
    EXPECT_EQ(pages->GetMaxContentSize(), 4 * PageDistance); // from the first of five pages to the last
    EXPECT_EQ(shown, std::vector{0});
    Drag(-300);
    EXPECT_EQ(shown, (std::vector{0, 1}));
    // 300 is less than half of 610, so the first page is still the nearest.
    EXPECT_EQ(pages->GetCurrentPage(), 0);
    const SceneObject* first = &content->GetObject().GetChild(0);
    // The finger isn't lifted between the drags, as the view would then move to a page by itself.
    // Each press begins at 0 again, and the distances add up.
    Drag(-350);
    Drag(-300); // by 950 in all: pages 1 and 2 are visible
    EXPECT_EQ(shown, (std::vector{0, 1, 2}));
    EXPECT_EQ(content->GetObject().GetChildCount(), 2u) << "the first page's object wasn't used again";
    // The object that showed page 0 was moved to page 2, at x = 1220, instead of a third one being
    // made.
    EXPECT_EQ(first->GetTransform().GetLocalPosition().x, 2 * PageDistance);

    // The count drops while the finger is still down. The content size is (count - 1) * 610, so
    // -610 without pages, and even then the view has to return to 0 after the release.
    pages->SetPageCount(0);
    world.Run(1);
    EXPECT_EQ(pages->GetCurrentPage(), -1);               // none
    EXPECT_EQ(pages->GetMaxContentSize(), -PageDistance); // the "last" page is one before the first
    EXPECT_FALSE(first->IsActive());
    Release();
    world.Run(2);
    EXPECT_EQ(Offset(), 0) << "the empty view still moves";
}

TEST_F(PagingTest, MovesSmoothlyToTheNearestPage)
{
    Open();
    struct Case {
        float way;
        float last; // the distance moved in the frame before the release
        int page;
    };
    // Beyond half the distance between two pages, 305, the next page is the nearest.
    for (const Case& test : {Case{-290, 0, 0}, {-305, 0, 0}, {-320, 0, 1}, {-320, -0.5f, 1}, {-400, -30, 1}}) {
        // Each case starts from page 0, as the one before may have ended on page 1.
        content->SetLocalPosition({0, 0, 0});
        Drag(test.way);
        // Moves on in the frame just before the release, so that the view still has a speed then.
        // With -400 and -30, it is 430 units along and moves by 30 a frame, yet it has to stop at
        // page 1.
        Touch::Move(test.way + test.last, 0);
        world.Step();
        Release();
        const float goal = -PageDistance * static_cast<float>(test.page);
        // 180 frames are three seconds. The exact comparison after them needs the view to land on
        // the page, not just to come close.
        for (int i = 0; i < 180; ++i) {
            const float before = Offset();
            world.Step();
            EXPECT_LT(std::abs(Offset() - before), 70) << "the view jumps: " << test.way << " " << test.last;
        }
        EXPECT_EQ(Offset(), goal) << test.way << " " << test.last;
    }
    content->SetLocalPosition({0, 0, 0});
    Drag(100);
    EXPECT_NEAR(Offset(), 50, 0.01) << "beyond the end, the pages don't follow by half the finger's way";
    Release();
    world.Run(2);
    EXPECT_EQ(Offset(), 0);
}

TEST_F(PagingTest, DotsShowTheCurrentPage)
{
    Open();
    const SceneObject& row = *pages->GetObject().Find("dots");
    // Writes the row as a string, with X for a dot with full red: the active colour is FF0000, and
    // the other, 0000FF, has no red.
    const auto dots = [&] {
        std::string colors;
        for (size_t i = 0; i < row.GetChildCount(); ++i)
            colors += row.GetChild(i).GetComponent<Sprite>()->GetColor().r == 1 ? 'X' : '.';
        return colors;
    };
    EXPECT_EQ(dots(), "X....");
    content->SetLocalPosition({-2 * PageDistance, 0, 0});
    world.Step();
    EXPECT_EQ(dots(), "..X..");
    // No frame passes before the check, so the two surplus dots have to leave the row at once.
    // Page 2 is the last of three and stays the current one.
    pages->SetPageCount(3);
    EXPECT_EQ(dots(), "..X");
}

TEST_F(PagingTest, ItemsSnapToTheStartAndGrowThere)
{
    SceneObject& object = AuthoredFiles::Make("area");
    const ScrollableArea& area = *object.GetComponent<ScrollableArea>();
    const SceneObject& items = area.GetContentContainer();
    object.GetComponent<ScrollViewSnapper>()->Refresh();
    object.GetComponent<ScrollViewScaler>()->Refresh();
    world.Step();
    EXPECT_EQ(area.GetValue(), 0);
    EXPECT_FLOAT_EQ(items.GetChild(0).GetTransform().GetLocalScale().x, 1.2f);
    EXPECT_FLOAT_EQ(items.GetChild(1).GetTransform().GetLocalScale().x, 0.8f);

    // From the start to a distance of 200, the scale is expected to fall evenly from 1.2 to 0.8,
    // so 50 units give 1.2 - 0.4 * 50 / 200 = 1.1.
    Drag(-150);
    // The second item is now 50 units from the start. Items that are 200 or more away have the small scale.
    EXPECT_FLOAT_EQ(items.GetChild(1).GetTransform().GetLocalScale().x, 1.1f);
    // The second item is 50 units from the start and the first 150, so the view snaps to the
    // second.
    Release();
    world.Run(0.2);
    // The area is on its way from 150 to 200 of the 600 units to scroll.
    EXPECT_GT(area.GetValue(), 0.25f);
    // The value is a share of the 600 units: 150 / 600 = 0.25 at the release, and 200 / 600 = 1/3
    // at the goal.
    EXPECT_LT(area.GetValue(), 1.0f / 3);
    // By then, 0.7 seconds have passed since the release, more than the lerp time of 0.5.
    world.Run(0.5);
    EXPECT_FLOAT_EQ(area.GetValue(), 200.0f / 600);
    EXPECT_NEAR(items.GetChild(1).GetTransform().GetPosition().x, 0, 0.01);
}
