#include "platform/drawing/Camera.h"
#include "platform/drawing/DrawList.h"
#include "platform/drawing/Mask.h"
#include "platform/drawing/MeshRenderer.h"
#include "platform/drawing/SlicedSprite.h"
#include "platform/drawing/SortingGroup.h"
#include "platform/drawing/TextMesh.h"
#include "platform/log/Log.h"
#include "platform/objects/SceneObject.h"
#include "platform/objects/World.h"

#include <gtest/gtest.h>

namespace {

class DrawListTest : public testing::Test {
protected:
    Sprite& AddSprite(float x, float z = 0, SceneObject* parent = nullptr)
    {
        SceneObject& object = SceneObject::Create("sprite", parent);
        object.GetTransform().SetLocalPosition({x, 0, z});
        Sprite& sprite = object.AddComponent<Sprite>();
        sprite.SetSprite("tile_own");
        return sprite;
    }

    // The x of all quads, in drawing order. The tests give each sprite another x, by which they know it.
    std::vector<int> Order()
    {
        m_list.Collect(m_camera);
        std::vector<int> order;
        for (size_t i = 0; i + 2 < m_list.Vertices().size(); i += 4)
            order.push_back(static_cast<int>(
                std::lround((m_list.Vertices()[i].position.x + m_list.Vertices()[i + 2].position.x) / 2)));
        return order;
    }

    World m_world;
    Camera& m_camera = SceneObject::Create("camera").AddComponent<Camera>();
    DrawList m_list;
};

} // namespace

TEST_F(DrawListTest, SortsByLayerThenOrderThenDistanceThenTree)
{
    AddSprite(1, -5); // the nearest, but a higher layer or order counts more
    AddSprite(2, 10);
    AddSprite(3, 0);
    AddSprite(4, 0);
    AddSprite(5, 100).SetSortingOrder(1);
    AddSprite(6, 0).SetSortingOrder(-1);
    AddSprite(7, 200).SetSortingLayer("MenuOverlay");
    AddSprite(8, 0).SetSortingLayer("Background");
    EXPECT_EQ(Order(), (std::vector<int>{8, 6, 2, 3, 4, 1, 5, 7}));
    EXPECT_EQ(m_list.Calls().size(), 1u);
}

TEST_F(DrawListTest, DrawsASortingGroupAsAWhole)
{
    for (const int tile : {10, 20}) {
        SceneObject& face = AddSprite(static_cast<float>(tile)).GetObject();
        face.AddComponent<SortingGroup>();
        AddSprite(1, -5, &face); // x is relative to the parent's
        AddSprite(2, 5, &face);
    }
    AddSprite(30, -1);
    EXPECT_EQ(Order(), (std::vector<int>{10, 11, 12, 20, 21, 22, 30}));
}

TEST_F(DrawListTest, HasOnlyActiveObjectsOnTheCamerasLayers)
{
    AddSprite(1).GetObject().SetLayer("_BoardUI");
    AddSprite(2).SetEnabled(false);
    AddSprite(3).GetObject().SetActive(false);
    AddSprite(4);
    EXPECT_EQ(Order(), std::vector<int>{4});
    m_camera.SetLayers({"_BoardUI"});
    EXPECT_EQ(Order(), std::vector<int>{1});
}

TEST_F(DrawListTest, BeginsANewCallOnlyForAnotherMaterial)
{
    // The tint is stored in the vertices, so it needs no call of its own.
    AddSprite(1).GetMaterial().SetColor("_TintColor", Color::Hex(0xFF0000));
    SceneObject::Create("text").AddComponent<TextMesh>().SetText("ab");
    AddSprite(2);
    EXPECT_EQ(Order().size(), 4u); // two sprites and two letters
    EXPECT_EQ(m_list.Calls().size(), 1u);
    EXPECT_EQ(m_list.Vertices()[0].color, PackColor(Color::Hex(0xFF0000)));

    Sprite& grey = AddSprite(3);
    grey.SetMaterial(std::make_shared<Material>("grey"));
    AddSprite(4);
    AddSprite(5).GetMaterial().SetBlend(BlendMode::Additive);
    Order();
    EXPECT_EQ(m_list.Calls().size(), 4u); // one for all up to sprite 2, and one for each of the sprites 3, 4 and 5
}

TEST_F(DrawListTest, PaintsMasksBeforeWhatTheyCut)
{
    SceneObject& outer = SceneObject::Create("outer");
    outer.AddComponent<Mask>();
    AddSprite(1, 0, &outer);
    SceneObject& inner = SceneObject::Create("inner", &outer);
    inner.AddComponent<Mask>();
    AddSprite(2, 0, &inner);
    AddSprite(3);
    Order();

    std::vector<std::pair<int, int>> calls; // the kind of each, and how many masks must overlap
    for (const DrawList::Call& call : m_list.Calls())
        calls.emplace_back(call.kind, call.maskDepth);
    using Call = DrawList::Call;
    EXPECT_EQ(calls, (std::vector<std::pair<int, int>>{{Call::ClearMasks, 0},
                                                       {Call::AddMask, 0},
                                                       {Call::Paint, 1},
                                                       {Call::ClearMasks, 0},
                                                       {Call::AddMask, 0},
                                                       {Call::AddMask, 1},
                                                       {Call::Paint, 2},
                                                       {Call::Paint, 0}}));
}

TEST_F(DrawListTest, StretchesPanelsButNotTheirCorners)
{
    SlicedSprite& panel = SceneObject::Create("panel").AddComponent<SlicedSprite>();
    panel.SetSprite("popup");
    panel.SetDimensions({670, 400});
    panel.SetAnchor(Anchor::UpperLeft);
    EXPECT_EQ(panel.GetBounds().GetCenter(), Vector3(335, -200, 0));
    m_list.Collect(m_camera);
    ASSERT_EQ(m_list.Vertices().size(), 36u); // nine quads; vertex 4 begins the second in the lowest row, 8 the third
    const float border = SpriteArt::Find("popup")->borders.left;
    EXPECT_FLOAT_EQ(m_list.Vertices()[4].position.x, border);
    EXPECT_FLOAT_EQ(m_list.Vertices()[8].position.x, 670 - border);
}

TEST_F(DrawListTest, DropsWhatIsHidden)
{
    // Returns how large an area is painted, measured in tiles, which are 102 units wide and high.
    const auto paintedTiles = [&] {
        m_list.Collect(m_camera);
        m_list.DropHidden(m_camera.GetProjectionMatrix() * m_camera.GetViewMatrix(), {750, 1334});
        double size = 0;
        for (size_t i = 0; i < m_list.Indices().size(); i += 6) {
            const Vertex& lower = m_list.Vertices()[m_list.Indices()[i]];
            const Vertex& upper = m_list.Vertices()[m_list.Indices()[i + 2]];
            size += (upper.position.x - lower.position.x) * (upper.position.y - lower.position.y) / (102 * 102);
        }
        return size;
    };
    Sprite& below = AddSprite(0);
    EXPECT_NEAR(paintedTiles(), 1, 0.01);
    Sprite& above = AddSprite(0);
    EXPECT_NEAR(paintedTiles(), 1.2, 0.05);            // the edges of the lower tile can be seen behind round corners
    above.GetTransform().SetLocalPosition({51, 0, 0}); // covers half of the lower tile
    EXPECT_NEAR(paintedTiles(), 1.6, 0.1);
    above.SetAlpha(0.5f); // hides nothing any more
    EXPECT_NEAR(paintedTiles(), 2, 0.02);
    above.SetAlpha(0);
    EXPECT_NEAR(paintedTiles(), 1, 0.01);
    below.GetTransform().SetLocalPosition({1000, 0, 0}); // outside the picture
    EXPECT_EQ(paintedTiles(), 0);
}

TEST_F(DrawListTest, ShowsAPlaceholderForUnknownSpritesAndLogsThemOnce)
{
    Log::Capture log;
    AddSprite(1).SetSprite("no_such_sprite");
    AddSprite(2).SetSprite("no_such_sprite");
    EXPECT_EQ(log.Count("no_such_sprite"), 1);
    EXPECT_EQ(Order().size(), 2u);
}

TEST_F(DrawListTest, ChangesOfAMeshLeaveTheSharedOneAlone)
{
    MeshRenderer& renderer = SceneObject::Create("mesh").AddComponent<MeshRenderer>();
    const auto shared = std::make_shared<const Mesh>(Mesh::Quad({10, 20}));
    renderer.SetMesh(shared);
    renderer.GetMesh().positions[0].z = -30;
    renderer.GetTransform().SetLocalPosition({100, 0, 0});
    EXPECT_EQ(shared->positions[0].z, 0);
    EXPECT_EQ(renderer.GetBounds().min, Vector3(95, -10, -30));
    EXPECT_EQ(Order(), std::vector<int>{100});
}

TEST(Mesh, ReadsObjFiles)
{
    const Mesh mesh = Mesh::Parse("# a house front\nv 0 0 0\nv 0 2 0\nv 2 2 0\nv 2 0 0\nv 1 3 0\nvt 0 0\nvt 0 1\n"
                                  "f 1/1 2/2 3/2 4/1\nf 2/2 5/2 3/2\n");
    EXPECT_EQ(mesh.positions.size(), 5u); // corners are shared
    EXPECT_EQ(mesh.triangles, (std::vector<uint32_t>{0, 1, 2, 0, 2, 3, 1, 4, 2}));
    EXPECT_EQ(mesh.uvs[1], Vector2(0, 1));
    EXPECT_EQ(mesh.normals[0], Vector3(0, 0, -1)); // the corners run clockwise, so the face looks at the viewer
    for (const std::string_view broken : {"v 1 2", "v 0 0 0\nf 1 2 3", "v 0 0 0\nf 0 0 0", "f x"})
        EXPECT_THROW(Mesh::Parse(broken), std::runtime_error) << "accepted: " << broken;
}
