/*
 * Checks where the layouts place their children, and how the display helpers measure and change
 * trees of objects. The layout tests build an object from JSON with `Make`, fill it with panels of
 * known size through `AddPanel`, call the layout, and compare the result of `PositionsIn` with
 * positions worked out by hand. In these y points upwards, so lower rows have smaller values. The
 * other tests look at bounds, layers, sorting layers and enabled components, often with an
 * inactive object in the tree, since the helpers differ in whether they reach it.
 */
#include "platform/drawing/ParticleSystem.h"
#include "platform/drawing/SlicedSprite.h"
#include "platform/objects/World.h"
#include "platform/touch/BoxCollider.h"
#include "tests/support/AuthoredFiles.h"
#include "ui/display/DisplayUtils.h"
#include "ui/display/TWUtils.h"
#include "ui/layout/FixedLayout.h"
#include "ui/toolbox/LayoutGrid.h"

namespace {

struct LayoutTest : testing::Test {
    // Members are destroyed in reverse order, so the files outlast the world whose objects were
    // made from them.
    AuthoredFiles files;
    World world;

    // Overwrites the same template at each call. Objects made earlier are separate, but a test
    // that needs several layouts at once puts them into one template.
    SceneObject& Make(const char* json)
    {
        files.Write("templates/layout.json", json);
        return AuthoredFiles::Make("layout");
    }
    // The position is relative to the parent. The sprite's origin is its middle unless a test
    // changes the anchor.
    static SceneObject& AddPanel(SceneObject& parent, Vector2 size, Vector3 position = {0, 0, 0})
    {
        SceneObject& object = SceneObject::Create("panel", &parent);
        object.GetTransform().SetLocalPosition(position);
        object.AddComponent<SlicedSprite>().SetDimensions(size);
        return object;
    }
    // Lists inactive children too, so the indexes match those of `GetChild`. The z coordinate is
    // dropped.
    static std::vector<Vector2> PositionsIn(const SceneObject& parent)
    {
        std::vector<Vector2> positions;
        for (size_t i = 0; i < parent.GetChildCount(); ++i)
            positions.emplace_back(parent.GetChild(i).GetTransform().GetLocalPosition());
        return positions;
    }
};
using Positions = std::vector<Vector2>;

} // namespace

TEST_F(LayoutTest, FixedLayoutFillsRowsWithActiveChildren)
{
    SceneObject& object = Make(R"({"components": [{"type": "FixedLayout", "m_cellDimensions": [100, 50],
        "m_cellPadding": [10, 5], "m_numberOfColumns": 3}]})");
    FixedLayout& layout = *object.GetComponent<FixedLayout>();
    for (int i = 0; i < 6; ++i)
        AddPanel(object, {100, 50});
    object.GetChild(2).SetActive(false); // gets no cell
    layout.RepositionChildren();
    EXPECT_EQ(layout.GetNumberOfRows(), 2);
    // A step is cell plus padding: 100 + 10 across and 50 + 5 down. The first middle is at (50,
    // -25), so the next are at x = 160 and 270, and the second row is at y = -80. The inactive
    // third child stays at (0, 0), and the fourth takes its column.
    EXPECT_EQ(PositionsIn(object), (Positions{{50, -25}, {160, -25}, {0, 0}, {270, -25}, {50, -80}, {160, -80}}));

    // There are no more columns than children. The second panel's origin is now its upper left corner, but still its
    // middle is placed in the middle of the cell.
    for (int i = 5; i > 1; --i)
        object.GetChild(static_cast<size_t>(i)).Destroy();
    object.GetChild(1).GetComponent<SlicedSprite>()->SetAnchor(Anchor::UpperLeft);
    // This call places the children again by itself. The second cell's middle is (160, -25), and a
    // panel of 100 x 50 with its origin in the upper left corner needs that origin at (160 - 50,
    // -25 + 25) = (110, 0).
    layout.SetNumberOfColumns(4);
    EXPECT_EQ(PositionsIn(object), (Positions{{50, -25}, {110, 0}}));
}

TEST_F(LayoutTest, FixedLayoutAlignsItsGridAndTheChildrenInTheirCells)
{
    struct Case {
        const char* settings;
        Vector2 first; // the position of the first panel; the whole grid has 320 x 105 units
    };
    // Without alignment the first panel's middle is at (50, -25). Centre and Middle move the grid
    // by half its size, to (50 - 160, -25 + 52.5); Right and Bottom move it by its whole size, to
    // (50 - 320, -25 + 105). In the last two cases a panel of 60 x 30 touches the edges of its
    // cell, so its middle is 30 and 15 units from them.
    const Case cases[] = {
        {R"("m_horizontalAlignment": "Centre", "m_verticalAlignment": "Middle")", {-110, 27.5}},
        {R"("m_horizontalAlignment": "Right", "m_verticalAlignment": "Bottom")", {-270, 80}},
        {R"("m_cellHorizontalAlignment": "Left", "m_cellVerticalAlignment": "Top")", {30, -15}},
        {R"("m_cellHorizontalAlignment": "Right", "m_cellVerticalAlignment": "Bottom")", {70, -35}},
    };
    std::string scene;
    // Each case becomes a child of one template, named and found by its index in `cases`, so the
    // order of the children must stay that of the array.
    for (const Case& test : cases)
        scene += std::string(scene.empty() ? "" : ",") + R"({"name": "layout)" + std::to_string(&test - cases) +
                 R"(", "components": [{"type": "FixedLayout", "m_cellDimensions": [100, 50], "m_cellPadding": [10, 5],
                     "m_numberOfColumns": 3, )" +
                 test.settings + "}]}";
    SceneObject& all = Make((R"({"children": [)" + scene + "]}").c_str());
    for (const Case& test : cases) {
        SceneObject& object = all.GetChild(static_cast<size_t>(&test - cases));
        // The panels fill their cells, unless the case aligns them within the cells.
        const bool hasRoomInCells = std::string_view(test.settings).find("m_cell") != std::string_view::npos;
        // Five panels in three columns make two rows, which gives the grid its size of 3 * 100 + 2
        // * 10 by 2 * 50 + 5 units.
        for (int i = 0; i < 5; ++i)
            AddPanel(object, hasRoomInCells ? Vector2(60, 30) : Vector2(100, 50));
        object.GetComponent<FixedLayout>()->RepositionChildren();
        EXPECT_EQ(PositionsIn(object)[0], test.first) << test.settings;
    }
}

TEST_F(LayoutTest, CellsCanGetTheSizeOfTheLargestChild)
{
    SceneObject& object = Make(R"({"components": [{"type": "FixedLayout"}]})");
    FixedLayout& layout = *object.GetComponent<FixedLayout>();
    AddPanel(object, {80, 40});
    AddPanel(object, {60, 60}); // taller, but narrower: only a child that is no smaller in either direction counts
    layout.CalculateMaximumCellDimensions();
    EXPECT_EQ(layout.GetCellDimensions(), Vector2(80, 40));
    // The child's scale counts: 45 x 35 at scale 2 takes up 90 x 70, which is larger than 80 x 40
    // in both directions.
    AddPanel(object, {45, 35}).GetTransform().SetLocalScale(2);
    layout.CalculateMaximumCellDimensions();
    EXPECT_EQ(layout.GetCellDimensions(), Vector2(90, 70));
    layout.RepositionChildren(); // in one column, since the template gives no number
    EXPECT_EQ(layout.GetNumberOfRows(), 3);
}

TEST_F(LayoutTest, LayoutGridFillsRowsWithFixedSpacing)
{
    SceneObject& object = Make(R"({"components": [{"type": "LayoutGrid", "m_useFixedSpacing": true, "m_fixedSpacingX":
        100, "m_fixedSpacingY": 80, "m_numberOfColumns": 3, "m_paddingTop": 10, "m_horizontalAlignment": "Centre"}]})");
    LayoutGrid& grid = *object.GetComponent<LayoutGrid>();
    for (int i = 0; i < 4; ++i)
        AddPanel(object, {20, 20});
    grid.RepositionChildren();
    // The three columns are centred around x = 0. The single panel in the last row still starts in
    // the left column at -100 and isn't centred by itself. The second row is one spacing of 80
    // below the first.
    EXPECT_EQ(PositionsIn(object), (Positions{{-100, -10}, {0, -10}, {100, -10}, {-100, -90}}));
    EXPECT_EQ(grid.GetNumberOfRows(), 2);
    // The size counts whole spacings, 3 * 100 by 2 * 80, and leaves out the top padding.
    EXPECT_EQ(grid.GetSize(), Vector2(300, 160));
    grid.ClearChildrenImmediate();
    EXPECT_EQ(object.GetChildCount(), 0u);
}

TEST_F(LayoutTest, BoundsIncludeAllThatIsShown)
{
    SceneObject& object = SceneObject::Create("all");
    const Transform& transform = object.GetTransform();
    EXPECT_EQ(DisplayUtils::GetRendererBoundsInChildren(transform).GetSize(), Vector3(0, 0, 0));
    // A panel 2 units wide at x = 6 reaches from 5 to 7.
    SceneObject& child = AddPanel(object, {2, 2}, {6, 0, 0});
    EXPECT_EQ(DisplayUtils::GetRendererBoundsInChildren(transform).max.x, 7);
    EXPECT_EQ(DisplayUtils::GetRendererBoundsInChildren(transform).min.x, 0)
        << "the bounds don't include the object's own origin";

    SceneObject& sparks = SceneObject::Create("sparks", &child);
    sparks.GetTransform().SetLocalPosition({50, 0, 0});
    // With the sparks the bounds would reach to 56 at least, as they are 50 to the right of the
    // child at 6.
    sparks.AddComponent<ParticleSystem>();
    EXPECT_EQ(DisplayUtils::GetRendererBoundsInChildren(transform).max.x, 7) << "the bounds include particles";
    sparks.Destroy();
    world.Step();

    AddPanel(child, {2, 2}, {10, 0, 0});
    // The new panel's middle is at 6 + 10 = 16, and half its width adds 1.
    EXPECT_EQ(DisplayUtils::GetRendererBoundsInChildren(transform).max.x, 17);
    child.SetActive(false); // the child itself still counts, but not what is below it
    EXPECT_EQ(DisplayUtils::GetRendererBoundsInChildren(transform).max.x, 7);

    child.SetActive(true);
    // Away from the world's origin, the object's own position can be told from zero. The panels
    // now end at 107 and 117.
    object.GetTransform().SetPosition({100, 0, 0});
    const Bounds bounds = DisplayUtils::GetRendererBoundsOfSceneObjectAndAllChildren(object);
    EXPECT_EQ(bounds.min.x, 100) << "the bounds don't include the object's own position";
    EXPECT_EQ(bounds.max.x, 117);
}

TEST_F(LayoutTest, TWUtilsChangeTheLayersOfATree)
{
    SceneObject& object = SceneObject::Create("all");
    SceneObject& child = AddPanel(object, {2, 2});
    child.SetActive(false);
    // Inactive children are moved as well. But the walk ends at once if the object at the top is
    // on the layer already, so children added later to such a tree keep their layer.
    TWUtils::ChangeObjectsToMainPopupLayer(object);
    EXPECT_EQ(child.GetLayer(), "_MainPopup");
    child.SetLayer("Default");
    TWUtils::ChangeObjectsToMainPopupLayer(object);
    EXPECT_EQ(child.GetLayer(), "Default") << "the child was moved, although its parent was on the layer already";
    TWUtils::SetSortingLayerMenuOverlay(object);
    EXPECT_EQ(child.GetComponent<Renderer>()->GetSortingLayer(), "MenuOverlay");
}

TEST_F(LayoutTest, DisplayUtilsChangeTheActiveObjectsBelowTheTarget)
{
    SceneObject& all = SceneObject::Create("all");
    SceneObject& top = AddPanel(all, {2, 2});
    SceneObject& shown = AddPanel(top, {2, 2});
    SceneObject& hidden = AddPanel(top, {2, 2});
    for (SceneObject* object : {&top, &shown, &hidden})
        object->AddComponent<BoxCollider>();
    // The helpers pass over inactive objects, so the third group of `enabledParts` must read "rc"
    // throughout. Each check below builds on the state that the calls before it left.
    hidden.SetActive(false);
    // Returns for each object "r" if its renderer is enabled, and "c" if its collider is, with "-" for a disabled one.
    const auto enabledParts = [&] {
        std::string states;
        for (const SceneObject* object : {&top, &shown, &hidden}) {
            states += object->GetComponent<Renderer>()->IsEnabled() ? "r" : "-";
            states += object->GetComponent<BoxCollider>()->IsEnabled() ? "c " : "- ";
        }
        return states;
    };
    constexpr bool WithoutChildren = false; // `includeAllChildren`
    DisplayUtils::DisableRenderer(top, WithoutChildren);
    EXPECT_EQ(enabledParts(), "-c rc rc ");
    // Without the second argument the children are included, so `shown` loses both parts.
    DisplayUtils::DisableRendererAndCollider(top);
    EXPECT_EQ(enabledParts(), "-- -- rc ");
    DisplayUtils::EnsableCollider(top);
    EXPECT_EQ(enabledParts(), "-c -c rc ");
    DisplayUtils::EnableRendererAndCollider(top, WithoutChildren);
    EXPECT_EQ(enabledParts(), "rc -c rc ");

    DisplayUtils::SetLayer(top, "Board", WithoutChildren);
    EXPECT_EQ(top.GetLayer() + shown.GetLayer(), "BoardDefault"); // the layers "Board" and "Default"
    DisplayUtils::SetLayer(top, "Board");
    EXPECT_EQ(shown.GetLayer() + hidden.GetLayer(), "BoardDefault");
    DisplayUtils::SetSortingLayerName(top, "Popup");
    EXPECT_EQ(shown.GetComponent<Renderer>()->GetSortingLayer(), "Popup");
    EXPECT_EQ(hidden.GetComponent<Renderer>()->GetSortingLayer(), "Default");
}

TEST_F(LayoutTest, ComponentsSetTheSortingLayerAtTheStartAndThePositionWhenHidden)
{
    const SceneObject& parent = Make(R"({"position": [3, 4, 5], "children": [{"name": "pinned", "position": [1, 1, 1],
        "components": [{"type": "SlicedSprite"}, {"type": "ZeroPosition"},
            {"type": "MeshSortingLayer", "m_sortingLayerName": "MenuOverlay", "m_sortingOrder": 7}]}]})");
    SceneObject& pinned = *parent.Find("pinned");
    // The sorting layer and order are applied when the component starts, which takes a step of the
    // world.
    world.Step();
    EXPECT_EQ(pinned.GetComponent<Renderer>()->GetSortingLayer(), "MenuOverlay");
    EXPECT_EQ(pinned.GetComponent<Renderer>()->GetSortingOrder(), 7);
    EXPECT_EQ(pinned.GetTransform().GetPosition(), Vector3(4, 5, 6));
    pinned.SetActive(false);
    // Only x and y become zero, and in world coordinates: z stays 5 + 1 = 6. Zero in local
    // coordinates would give (3, 4, 6) instead. No step is needed after the object is hidden.
    EXPECT_EQ(pinned.GetTransform().GetPosition(), Vector3(0, 0, 6)) << "the object isn't at the world's origin";
}
