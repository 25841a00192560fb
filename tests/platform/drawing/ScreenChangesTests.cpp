/*
 * Checks that a window is painted again only as far as a change requires, and that it then equals
 * a picture painted anew. A test builds a scene, lets a `ScreenWatch` paint it once, changes
 * something, steps the world and calls `Update`, which returns the painted share of the window.
 * This share shows whether too much was painted, and the comparison of `Read` with
 * `Screen::Capture` whether too little was. `Compare` returns an empty text when the two pictures
 * match.
 */
#include "platform/drawing/Camera.h"
#include "platform/drawing/CameraPass.h"
#include "platform/drawing/Mask.h"
#include "platform/drawing/MeshRenderer.h"
#include "platform/drawing/Sprite.h"
#include "platform/objects/SceneObject.h"
#include "platform/objects/World.h"
#include "tests/support/ScreenWatch.h"

#include <gtest/gtest.h>

#include <functional>

namespace {

class GreyPass : public CameraPass {
public:
    // `blend` only decides whether the pass runs and isn't handed to the shader. The test sets the
    // shader's own `_Blend` on `material`, which makes it a separate change.
    const Material* Prepare() override { return blend < 1 ? &material : nullptr; }

    Material material{"Hidden/SaturationImageEffectShader"};
    float blend = 1; // the pass runs while this is less than 1
    PUBLISH(GreyPass, CameraPass)
};
REGISTER_COMPONENT(GreyPass)

Sprite& AddSprite(std::string_view sprite, Vector3 position, SceneObject* parent = nullptr)
{
    SceneObject& object = SceneObject::Create(sprite, parent);
    object.GetTransform().SetLocalPosition(position);
    Sprite& component = object.AddComponent<Sprite>();
    component.SetSprite(sprite);
    return component;
}

// Adds a square of 100 by 100 units with a material of its own, so that a test can change its
// texture, blending or culling without an effect on other pictures. `texture` may be null, as it
// is for the embers.
MeshRenderer& AddPicture(std::shared_ptr<const Texture> texture, Vector3 position, std::string_view shader = "sprite")
{
    SceneObject& object = SceneObject::Create("picture");
    object.GetTransform().SetLocalPosition(position);
    MeshRenderer& picture = object.AddComponent<MeshRenderer>();
    picture.GetMesh() = Mesh::Quad({100, 100});
    picture.SetMaterial(std::make_shared<Material>(shader));
    picture.GetMaterial().SetMainTexture(std::move(texture));
    return picture;
}

} // namespace

TEST(ScreenChanges, PaintsWhatHasChangedAndNothingElse)
{
    World world;
    Camera& camera = SceneObject::Create("camera").AddComponent<Camera>();
    GreyPass& pass = camera.GetObject().AddComponent<GreyPass>();
    AddSprite("scenery_match", {0, 0, 10});
    Sprite& tile = AddSprite("tile_own", {-200, 300, 0});
    SceneObject& masked = SceneObject::Create("window");
    Mask& mask = masked.AddComponent<Mask>();
    mask.SetDimensions({200, 60});
    AddSprite("tile_opponent", {0, 0, 0}, &masked);
    auto texture = std::make_shared<Texture>(2, 2, Pixel{255, 0, 0, 255});
    MeshRenderer& picture = AddPicture(texture, {200, -300, 0});
    const auto drawn = std::make_shared<Texture>(75, 133); // the camera draws into it below
    MeshRenderer& mixed = AddPicture(drawn, {-200, -300, 0}, "texture_blend");
    mixed.GetMaterial().SetFloat("_Blend", 0.5f);
    MeshRenderer& embers = AddPicture(/*texture=*/nullptr, {200, 300, 0}, "embers");
    embers.SetEnabled(false); // until the last change below, as its shader uses the time
    Camera& above = SceneObject::Create("above").AddComponent<Camera>();
    // Nothing in this scene is put on this layer, so the camera leaves the window as it is until
    // it clears the colours, too. That may paint the whole window, and so may disabling the camera
    // afterwards.
    above.SetLayers({"_MainPopup"});
    above.SetDepth(1);
    above.SetClear(CameraClear::Depth);

    ScreenWatch watch({188, 334}); // a quarter of the design's size, which is drawn quickly
    // Time goes on in frames without a change as well, so a frame that paints nothing shows that
    // time alone is no reason to paint.
    const auto frame = [&] {       // returns how much of the window was painted, 0 … 1
        world.Step(0.1);
        return watch.Update();
    };
    // Compares the window with a picture in which everything was painted anew.
    const auto findDifference = [&] { return ScreenWatch::Compare(*watch.Read(), *Screen::Capture()); };
    // The first update must paint the whole window. It is also the state with which the loop below
    // begins: without it, the first frame at rest would have everything to paint.
    EXPECT_EQ(frame(), 1);

    struct Change {
        const char* what;
        std::function<void()> make;
        float maxPainted; // how much of the window may be painted for this, 0 … 1
    };
    // The changes build on each other, so their order matters: the tile is moved before it is
    // hidden, and the pass must be on when its value and the things below it change. The bound is
    // 0.1 for a change in one place and 0.2 for the move, which touches the old and the new place.
    // Where it is 1, only the check for more than 0 and the comparison of the pictures can fail.
    const Change changes[] = {
        {"a colour", [&] { tile.SetColor(Color::Hex(0x808080)); }, 0.1f},
        {"a position", [&] { tile.GetObject().GetTransform().SetLocalPosition({-200, 0, 0}); }, 0.2f},
        {"an object that is gone", [&] { tile.GetObject().SetActive(false); }, 0.1f},
        {"a mask", [&] { mask.SetDimensions({60, 200}); }, 0.1f},
        {"a material", [&] { picture.GetMaterial().SetBlend(BlendMode::Additive); }, 0.1f},
        {"pixels",
         [&] {
             // The texture object and its address stay the same, so comparing pointers wouldn't
             // reveal this change.
             texture->Pixels()[0] = {0, 255, 0, 255};
             texture->Apply();
         },
         0.1f},
        {"another texture in the same memory",
         [&] {
             // The material lets go of the texture before it is destroyed. `texture` still owns
             // the memory and knows nothing of the exchange, so in the end it destroys the new
             // object in place of the old one.
             picture.GetMaterial().SetMainTexture(nullptr);
             texture->~Texture(); // so that the new texture can't be told from the old one by its address
             new (texture.get()) Texture(2, 2, {0, 0, 255, 255});
             picture.GetMaterial().SetMainTexture(texture);
         },
         0.1f},
        {"a shader",
         [&] {
             // The new material gets the texture and the blending of the old one again, which
             // leaves the shader as the intended difference.
             picture.SetMaterial(std::make_shared<Material>("rope"));
             picture.GetMaterial().SetMainTexture(texture);
             picture.GetMaterial().SetBlend(BlendMode::Additive);
         },
         0.1f},
        {"the side that is painted", [&] { picture.GetMaterial().SetCull(CullMode::Front); }, 0.1f},
        {"a second texture",
         [&] {
             mixed.GetMaterial().SetTexture("_SecondaryTex", std::make_shared<Texture>(1, 1, Pixel{0, 0, 255, 255}));
         },
         0.1f},
        {"what a camera draws into a texture", [&] { camera.RenderInto(*drawn); }, 0.1f},
        {"the background of a camera", [&] { above.SetClear(CameraClear::Color); }, 1},
        {"a camera that is gone", [&] { above.SetEnabled(false); }, 1},
        {"a pass", [&] { pass.blend = 0.5f; }, 1},
        {"a value of a pass", [&] { pass.material.SetFloat("_Blend", 0.2f); }, 1},
        {"two things below a pass",
         [&] {
             picture.GetMaterial().SetCull(CullMode::None);
             mixed.GetMaterial().SetFloat("_Blend", 1);
         },
         1},
        {"the end of a pass", [&] { pass.blend = 1; }, 1},
        {"the view", [&] { camera.SetZoom(1.1f); }, 1},
        {"a shader that uses the time", [&] { embers.SetEnabled(true); }, 0.1f},
    };
    // Each round has two frames. The first must paint nothing, which shows that the change of the
    // previous round is fully dealt with, and the second must paint the new one.
    for (const Change& change : changes) {
        EXPECT_EQ(frame(), 0) << "something was painted without any change, before " << change.what;
        change.make();
        const float painted = frame();
        EXPECT_GT(painted, 0) << "nothing was painted for " << change.what;
        EXPECT_LE(painted, change.maxPainted) << "too much was painted for " << change.what;
        EXPECT_EQ(findDifference(), "") << "the window is wrong after " << change.what;
    }
    // Nothing was changed since the last round, so only the embers can be the reason for painting
    // here.
    EXPECT_GT(frame(), 0) << "a shader that uses the time isn't painted in every frame";
    EXPECT_EQ(findDifference(), "");
}

TEST(ScreenChanges, PaintsSurfacesThatReachBehindTheCamera)
{
    World world;
    Camera& camera = SceneObject::Create("camera").AddComponent<Camera>();
    camera.GetTransform().SetLocalPosition({0, 0, -1000});
    camera.SetOrthographic(false);
    const auto green = std::make_shared<Texture>(1, 1, Pixel{0, 128, 0, 255});
    Transform& ground = AddPicture(green, {0, -300, 0}).GetTransform();
    // The square is 4000 units long after scaling. Turned by 80 degrees, it reaches about 2000 *
    // sin(80°) = 1970 units to both sides of z = 0, and so well past the camera at -1000. Corners
    // behind a perspective camera can't simply be projected to find the part of the window that a
    // surface covers.
    ground.SetLocalEulerAngles({80, 0, 0}); // nearly flat, and long enough to reach behind the camera
    ground.SetLocalScale({10, 40, 1});
    Sprite& tile = AddSprite("tile_own", {0, -500, 0});
    tile.SetSortingOrder(1);

    ScreenWatch watch({188, 334});
    world.Step(0.1);
    watch.Update();
    tile.SetColor(Color::Hex(0x808080));
    world.Step(0.1);
    // Less than 1 means that the ground didn't cause the whole window to be painted. The
    // comparison then shows that the part around the tile is right.
    EXPECT_LT(watch.Update(), 1);
    EXPECT_EQ(ScreenWatch::Compare(*watch.Read(), *Screen::Capture()), "");
}

// The width and height of this screen are no multiples of the squares of `ScreenChanges`, so the last squares reach
// beyond its edges.
TEST(ScreenChanges, PaintsNothingTwiceOnASmallScreen)
{
    World world;
    SceneObject::Create("camera").AddComponent<Camera>();
    Sprite& shade = AddSprite("tile_own", {0, 0, 0});
    shade.GetTransform().SetLocalScale({20, 20, 1});
    shade.SetColor({1, 1, 1, 0.5f}); // where a transparent shade is painted twice, the colour is wrong
    Sprite& tile = AddSprite("tile_opponent", {0, -400, 10});
    Sprite& beyond = AddSprite("tile_opponent", {0, 750, 10}); // above the screen, but still in the last squares

    ScreenWatch watch({301, 399});
    world.Step(0.1);
    watch.Update();
    // Both change before the same update, so their areas are painted together, and the shade must
    // still be laid only once over each place.
    for (Sprite* changed : {&tile, &beyond})
        changed->SetColor(Color::Hex(0x808080));
    world.Step(0.1);
    EXPECT_LT(watch.Update(), 0.2f);
    EXPECT_EQ(ScreenWatch::Compare(*watch.Read(), *Screen::Capture()), "");
}
