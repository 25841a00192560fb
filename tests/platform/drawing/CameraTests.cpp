/*
 * Tests how a camera maps pixels to world units, how it is found, and what it paints. The fixture
 * makes a new world with one camera for each test, and the drawing tests put coloured squares at
 * the origin and read single pixels back from the screen or a texture. Unless a test sets another
 * size, the screen has 750 by 1334 pixels, one for each unit, so the origin appears at pixel (375,
 * 667). A small pass that paints in grey shows how extra drawing steps join in.
 */
#include "platform/drawing/Camera.h"
#include "platform/drawing/CameraAnchor.h"
#include "platform/drawing/CameraPass.h"
#include "platform/drawing/MeshRenderer.h"
#include "platform/drawing/Screen.h"
#include "platform/objects/SceneObject.h"
#include "platform/objects/World.h"

#include <gtest/gtest.h>

namespace {

// Turns the camera's picture grey.
class GreyPass : public CameraPass {
public:
    // The returned material is painted over the camera's picture; null leaves the picture as it
    // is. The copy is drawn in both cases, since it doesn't depend on m_isOn.
    const Material* Prepare() override
    {
        if (m_copy) Screen::Blit(std::make_shared<Texture>(1, 1), *m_copy, m_material);
        return m_isOn ? &m_material : nullptr;
    }

    bool m_isOn = true;
    std::shared_ptr<Texture> m_copy; // if set, another texture that the pass draws into first

private:
    Material m_material{"grey"};
    PUBLISH(GreyPass, CameraPass, m_isOn)
};
REGISTER_COMPONENT(GreyPass)

class CameraTest : public testing::Test {
protected:
    static void ExpectNear(Vector3 value, Vector3 wanted)
    {
        for (int i = 0; i < 3; ++i)
            EXPECT_NEAR(value[i], wanted[i], 0.02f) << "the coordinate " << "xyz"[i];
    }
    // Adds a square at the origin, 100 units wide.
    static MeshRenderer& AddSquare(Color color)
    {
        MeshRenderer& square = SceneObject::Create("square").AddComponent<MeshRenderer>();
        square.SetMesh(std::make_shared<Mesh>(Mesh::Quad({100, 100})));
        square.SetColor(color);
        return square;
    }

    // Must stay above m_camera: members are initialised in this order, and the camera's object
    // needs a world to be created in.
    World m_world;
    Camera& m_camera = SceneObject::Create("camera").AddComponent<Camera>();
};

} // namespace

TEST_F(CameraTest, ConvertsBetweenScreenAndWorld)
{
    Screen::SetSize({1500, 2668}); // two pixels for each unit
    for (const bool orthographic : {true, false}) {
        m_camera.SetOrthographic(orthographic);
        // Puts the plane z = 0 at distance 800, where both projections show the same 750 by 1334
        // units. The same expected values therefore hold in both rounds.
        m_camera.GetTransform().SetLocalPosition({0, 0, -800});
        ExpectNear(m_camera.ScreenToWorld({0, 0}, /*distance=*/800), {-375, -667, 0});
        // The pixel is at the right edge, halfway up: 1500 / 2 - 750 / 2 = 375 and 1334 / 2 - 667
        // = 0.
        ExpectNear(m_camera.ScreenToRay({1500, 1334}).AtZ(0), {375, 0, 0});
        ExpectNear({m_camera.WorldToScreen({375, 667, 0}), 0}, {1500, 2668, 0});
    }
    // The camera has perspective now: at twice the distance, the point is no longer at the right edge, at 1500.
    EXPECT_LT(m_camera.WorldToScreen({375, 0, 800}).x, 1200);
}

TEST_F(CameraTest, ShowsTheSameHeightOnEveryScreen)
{
    Screen::SetSize({1334, 1334});
    EXPECT_EQ(m_camera.GetExtents(), (Rect{-667, -667, 667, 667}));
    m_camera.SetZoom(0.5f);
    // Half the zoom shows twice as much: 1334 / 0.5 = 2668 units each way.
    EXPECT_EQ(m_camera.GetExtents().Size(), Vector2(2668, 2668));
}

TEST_F(CameraTest, KeepsAnchoredObjectsAtTheEdgeOfTheScreen)
{
    CameraAnchor& anchor = SceneObject::Create("bar").AddComponent<CameraAnchor>();
    anchor.SetAnchor(Anchor::UpperRight);
    anchor.SetOffset({-10, -20});
    // The upper right corner is at (375, 667), and the offset is added to it. No step is needed
    // before the first placing.
    ExpectNear(anchor.GetTransform().GetPosition(), {365, 647, 0});
    Screen::SetSize({1334, 1334});
    m_world.Step();
    // The square screen is 1334 units wide, so its right edge moves to 667 and the object to 667 -
    // 10 = 657. The height, and with it y, stays the same.
    ExpectNear(anchor.GetTransform().GetPosition(), {657, 647, 0});
    anchor.GetTransform().SetLocalPosition({0, 0, 0}); // other code may move it while the screen stays the same
    m_world.Step();
    ExpectNear(anchor.GetTransform().GetPosition(), {0, 0, 0});
}

TEST_F(CameraTest, IsFoundAsMainCameraAndByLayerEvenWhileInactive)
{
    // A camera without the tag doesn't count as the main one, even if it is the only one.
    EXPECT_EQ(Camera::Main(), nullptr);
    m_camera.GetObject().SetTag("MainCamera");
    Camera& popups = SceneObject::Create("popups").AddComponent<Camera>();
    popups.SetLayers({"_MainPopup"});
    // The lower depth puts this camera first in the list, though it was created later.
    popups.SetDepth(-1);
    EXPECT_EQ(Camera::Main(), &m_camera);
    EXPECT_EQ(Camera::All(), (std::vector<Camera*>{&popups, &m_camera}));
    popups.GetObject().SetActive(false);
    EXPECT_EQ(Camera::ForLayer("_MainPopup"), &popups);
    m_camera.SetEnabled(false);
    EXPECT_EQ(Camera::Main(), &m_camera);
}

TEST_F(CameraTest, DrawsMeshesWithTheirCullingAndBlending)
{
    constexpr Pixel Background{0x0B, 0x2A, 0x35, 255}; // the camera's default
    const auto middle = [] { return Screen::Capture()->GetPixel(375, 667); };
    MeshRenderer& square = AddSquare(Color::Hex(0x336699));
    EXPECT_EQ(middle(), (Pixel{0x33, 0x66, 0x99, 255}));
    square.GetMaterial().SetCull(CullMode::Back); // the square's corners run clockwise, so it faces the viewer
    EXPECT_EQ(middle(), (Pixel{0x33, 0x66, 0x99, 255}));
    square.GetTransform().SetLocalEulerAngles({0, 180, 0});
    EXPECT_EQ(middle(), Background) << "the back of the square is drawn";

    // The first square is still turned round, so with culling it would be missing from the sum
    // below.
    square.GetMaterial().SetCull(CullMode::None);
    AddSquare(Color::Hex(0x102030)).GetMaterial().SetBlend(BlendMode::Additive);
    // The channels add up: 0x33 + 0x10 = 0x43, 0x66 + 0x20 = 0x86 and 0x99 + 0x30 = 0xC9.
    EXPECT_EQ(middle(), (Pixel{0x43, 0x86, 0xC9, 255})) << "the colours aren't added";
}

TEST_F(CameraTest, DrawsIntoATextureThatAPassCanRead)
{
    Screen::DrawOffscreen();
    AddSquare(Color::Hex(0xFF0000));
    // RenderInto must work for a disabled camera too.
    m_camera.SetEnabled(false);
    const auto target = std::make_shared<Texture>(187, 333); // a quarter of the screen
    m_camera.RenderInto(*target);
    target->ReadBack();
    // At a quarter of the size the square is 25 pixels wide around the middle, so the pixel near
    // the corner, checked next, shows the background.
    EXPECT_EQ(target->GetPixel(93, 166), (Pixel{255, 0, 0, 255}));
    EXPECT_EQ(target->GetPixel(1, 1), (Pixel{0x0B, 0x2A, 0x35, 255})); // the camera's background

    Texture grey(187, 333);
    Screen::Blit(target, grey, Material("grey"));
    grey.ReadBack();
    EXPECT_LT(grey.GetPixel(93, 166).r, 100) << "the copy isn't grey";
}

TEST_F(CameraTest, LetsPassesPaintOverThePicture)
{
    AddSquare(Color::Hex(0xFF0000));
    GreyPass& pass = m_camera.GetObject().AddComponent<GreyPass>();
    EXPECT_LT(Screen::Capture()->GetPixel(375, 667).r, 100) << "the red square isn't grey";
    Screen::DrawOffscreen();
    pass.m_copy = std::make_shared<Texture>(10, 10);
    // Accepts 40 to 80, which rules out both the plain red of 255 and the background's 11.
    EXPECT_NEAR(Screen::Capture()->GetPixel(375, 667).r, 60, 20)
        << "after drawing into another texture, the pass doesn't turn the screen grey";
    // Prepare still draws into the copy but now returns null, so the red must come through
    // unchanged.
    pass.m_isOn = false;
    EXPECT_EQ(Screen::Capture()->GetPixel(375, 667).r, 255);
}
