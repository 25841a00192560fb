/*
 * Checks geometry that is computed from curves and circles, and a fade between textures. The
 * meshes are compared by their numbers of vertices, by single positions and by indices, since
 * callers depend on the exact layout. Components are made from small templates and take effect
 * when the world steps, so a step comes before their results are read.
 */
#include "effects/CatmullRomSpline.h"
#include "effects/CircleQuad.h"
#include "effects/TextureBlendFader.h"
#include "platform/drawing/MeshRenderer.h"
#include "platform/objects/World.h"
#include "tests/support/AuthoredFiles.h"

#include <stdexcept>

TEST(CatmullRomCurve, PassesThroughItsInnerPoints)
{
    const Vector3 p0(0, 0, 0), p1(10, 0, 0), p2(20, 10, 0), p3(40, 0, 0), p4(50, 0, 0);
    EXPECT_EQ(CatmullRomCurve::CatmullRom(0, p0, p1, p2, p3), p1);
    EXPECT_EQ(CatmullRomCurve::CatmullRom(1, p0, p1, p2, p3), p2);
    // The first and the last point shape the curve but aren't on it, so five points give two
    // segments: from `p1` to `p2` and from `p2` to `p3`. Three points would leave no segment,
    // hence the exception below.
    const CatmullRomCurve curve({p0, p1, p2, p3, p4});
    EXPECT_EQ(curve.GetLength(), 2);         // segments, each from one inner point to the next
    EXPECT_EQ(curve.EvaluateSpline(-1), p1); // before the curve
    EXPECT_EQ(curve.EvaluateSpline(1), p2);
    EXPECT_EQ(curve.EvaluateSpline(7), p3); // beyond it
    EXPECT_THROW(CatmullRomCurve({p0, p1, p2}), std::invalid_argument);
}

TEST(CatmullRomSpline, ShowsThePartOfTheStripThatIsOnTheCurve)
{
    AuthoredFiles files{{"templates/strip.json", R"({"components": [{"type": "MeshRenderer"},
        {"type": "CatmullRomSpline", "meshRenderer": ".", "splineWidth": 3, "nrOfSegments": 8}]})"}};
    World world;
    SceneObject& object = AuthoredFiles::Make("strip");
    CatmullRomSpline& spline = *object.GetComponent<CatmullRomSpline>();
    const Mesh& mesh = object.GetComponent<MeshRenderer>()->GetMesh();
    world.Step();
    EXPECT_TRUE(mesh.positions.empty());

    spline.CreateSpline({{0, -10, 0}, {0, 0, 0}, {0, 10, 0}, {0, 20, 0}});
    // The curve has one segment; `start` and `length` are parts of it. The whole strip has 8 cross-sections, with two
    // vertices each.
    const auto countVertices = [&](float start, float length) {
        spline.SetStartAndLength(start, length);
        world.Step();
        return mesh.positions.size();
    };
    EXPECT_EQ(countVertices(0, 1), 16u);
    EXPECT_EQ(mesh.positions[0], Vector3(3, 0, 0)); // `splineWidth` is the width to each side
    EXPECT_EQ(mesh.positions[1], Vector3(-3, 0, 0));
    EXPECT_EQ(mesh.triangles.size(), 7u * 6); // two triangles between one cross-section and the next
    // From -0.5 to 0.5, half of the strip is on the curve: 4 of 8 cross-sections with 2 vertices
    // each make 8. From 0.75, a quarter remains, which is 2 cross-sections and 4 vertices. Beyond
    // the end, the mesh keeps these 4 vertices, but opposite corners coincide.
    EXPECT_EQ(countVertices(-0.5f, 1), 8u);
    EXPECT_EQ(mesh.uvs[0].y, 0.5f) << "the strip doesn't slide in with its end first";
    EXPECT_EQ(countVertices(0.75f, 1), 4u);
    EXPECT_EQ(countVertices(3, 1), 4u);
    EXPECT_EQ(mesh.positions[0], mesh.positions[3]) << "a strip beyond the curve's end is visible";
}

TEST(CircleQuadTest, TheDiscIsAFanOfTriangles)
{
    const Mesh disc = CircleQuad::GenerateDonutQuad(4); // the vertex 0 is the middle
    EXPECT_EQ(disc.positions.size(), 5u);
    // Each triangle joins the middle to two neighbors on the rim, the later one first. The last
    // triangle closes the circle by going from vertex 4 back to 1.
    EXPECT_EQ(disc.triangles, (std::vector<uint32_t>{0, 2, 1, 0, 3, 2, 0, 4, 3, 0, 1, 4}));
}

TEST(TextureBlendFaderTest, FinishesAFadeBeforeTheNext)
{
    AuthoredFiles files{{"templates/face.json", R"({"components": [{"type": "MeshRenderer"},
        {"type": "TextureBlendFader", "m_renderer": "."}]})"}};
    World world;
    SceneObject& object = AuthoredFiles::Make("face");
    TextureBlendFader& fader = *object.GetComponent<TextureBlendFader>();
    const Material& material = object.GetComponent<MeshRenderer>()->GetMaterial();
    const auto first = std::make_shared<Texture>(1, 1), second = std::make_shared<Texture>(1, 1);
    int done = 0;
    fader.FadeToTexture(first, /*duration=*/1, [&] { ++done; });
    world.Run(0.5);
    EXPECT_NEAR(material.GetFloat("_Blend"), 0.5f, 0.05f);
    // The second fade waits for the first, so the blend doesn't jump. The first ends at 1 second,
    // before the check at 1.1; the second takes 0.5 seconds more and is over by the check at 1.7.
    fader.FadeToTexture(second, /*duration=*/0.5f, [&] { ++done; });
    EXPECT_NEAR(material.GetFloat("_Blend"), 0.5f, 0.05f);
    world.Run(0.6);
    EXPECT_EQ(done, 1);
    EXPECT_EQ(material.GetMainTexture(), first);
    world.Run(0.6);
    EXPECT_EQ(done, 2);
    EXPECT_EQ(material.GetMainTexture(), second);
    fader.FadeToTexture(first, /*duration=*/0);
    world.Step();
    EXPECT_EQ(material.GetMainTexture(), first);
}
