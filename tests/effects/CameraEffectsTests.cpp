/*
 * Checks the screen effects of a camera by running a small world for fractions of a second and
 * reading blends, colors, rotations and captured pixels. Requests to darken or tint go through
 * `CameraEffects`, which counts them and passes them to the effect components on the same camera;
 * a component is disabled when its last request has faded out. Times matter: a check right after a
 * call sees the state before the fade has moved, and a check after `world.Run` sees its progress.
 */
#include "effects/screen/CameraEffects.h"
#include "effects/screen/CameraShaker.h"
#include "effects/screen/FullScreenBlur.h"
#include "effects/screen/ScreenColorizeEffect.h"
#include "effects/screen/ScreenDarkenEffect.h"
#include "platform/drawing/Camera.h"
#include "platform/drawing/MeshRenderer.h"
#include "platform/drawing/Screen.h"
#include "platform/drawing/Sprite.h"
#include "platform/objects/World.h"
#include "tests/support/AuthoredFiles.h"

namespace {

// For `DarkenScreen` and `ColorizeScreen`. The numbers after it are the intensity, 0 … 1, and the seconds of the fade.
constexpr bool FadeIn = true, FadeOut = false;

// The order of the members matters, because they are initialized from top to bottom: the templates
// must exist before `Make` reads one, the world before it gets objects, and the camera before
// `Main` and `GetComponent` look for its components.
struct CameraEffectsTest : testing::Test {
    AuthoredFiles files{
        {"templates/camera.json", R"({"tag": "MainCamera", "components": [{"type": "Camera"},
        {"type": "CameraEffects"}, {"type": "ScreenDarkenEffect"},
        {"type": "ScreenColorizeEffect", "m_defaultColorizeData": "tint:popup"}, {"type": "ScreenSaturationEffect"},
        {"type": "ScreenShockWaveEffect", "m_noiceMap": "texture:noise", "m_waveTexture": "texture:shock_wave"},
        {"type": "CameraShaker"}]})"},
        {"templates/blur.json",
         R"({"components": [{"type": "MeshRenderer"}, {"type": "FullScreenBlur", "m_meshRenderer": "."}]})"}};
    World world;
    SceneObject& camera = AuthoredFiles::Make("camera");
    CameraEffects& effects = *CameraEffects::Main();
    ScreenDarkenEffect& darkness = *camera.GetComponent<ScreenDarkenEffect>();
    ScreenColorizeEffect& colors = *camera.GetComponent<ScreenColorizeEffect>();

    CameraEffectsTest() { world.Step(); }
};

} // namespace

TEST_F(CameraEffectsTest, TheScreenStaysDarkUntilTheLastRequestHasEnded)
{
    EXPECT_FALSE(darkness.IsEnabled());
    effects.DarkenScreen(FadeOut, 0, 0.5f); // without a request, this has no effect
    effects.DarkenScreen(FadeIn, 0.7f, 0.5f);
    world.Run(0.25);
    // Half of the fade of 0.5 seconds has passed, so the blend is near 0.7 * 0.25 / 0.5 = 0.35.
    // The tolerance allows for the length of a frame.
    EXPECT_NEAR(darkness.GetBlend(), 0.35, 0.03) << "after half the time, the screen isn't half as dark as at the end";
    world.Run(0.5);
    effects.DarkenScreen(FadeIn, 0.5f, 0.5f);
    EXPECT_EQ(darkness.GetBlend(), 0.7f) << "the dark screen has become brighter at the second request";
    world.Run(1);
    // Two requests are open, for 0.7 and 0.5. This fade-out takes back one, so the blend goes to
    // the 0.5 of the other and not to 0.
    effects.DarkenScreen(FadeOut, 0, 0.5f);
    world.Run(1);
    EXPECT_EQ(darkness.GetBlend(), 0.5f) << "the end of the first request has also ended the second";
    effects.DarkenScreen(FadeOut, 0, 0.5f);
    world.Run(0.3);
    // The fade-out has run for 0.3 of its 0.5 seconds. The new request must also cancel the
    // disabling that was due at its end, or the screen would become bright while a request is
    // open.
    effects.DarkenScreen(FadeIn, 0.9f, 0.1f);
    world.Run(1);
    EXPECT_TRUE(darkness.IsEnabled()) << "the interrupted fade-out has still disabled the effect";
    effects.DarkenScreen(FadeOut, 0, 0.5f);
    world.Run(1);
    EXPECT_FALSE(darkness.IsEnabled());
}

TEST_F(CameraEffectsTest, ATintFadesInFromThePresentBlend)
{
    const Color usual = colors.GetMaterial().GetColor("_Color1");
    effects.ColorizeScreen(FadeIn, 0.9f, 0.3f);
    EXPECT_EQ(colors.GetBlend(), 0);
    world.Run(1);
    EXPECT_EQ(colors.GetBlend(), 0.9f);
    effects.ColorizeScreen(FadeOut, 0, 0.5f);
    world.Run(0.2);
    // The effect already counts as not visible while the fade-out has 0.3 seconds left: the answer
    // depends on open requests and not on what is left of the tint.
    EXPECT_FALSE(effects.IsColorEffectVisible());

    const auto red = std::make_shared<ScreenColorizeData>(ScreenColorizeData{.m_tintColor1 = {1, 0, 0, 1}});
    const float blendBefore = colors.GetBlend();
    effects.ColorizeScreen(FadeIn, 0.5f, 0.5f, red);
    EXPECT_EQ(colors.GetBlend(), blendBefore) << "the tint jumps when it fades in again";
    EXPECT_EQ(colors.GetMaterial().GetColor("_Color1"), red->m_tintColor1);
    world.Run(1);
    EXPECT_EQ(colors.GetBlend(), 0.5f);
    EXPECT_TRUE(colors.IsEnabled());

    // Without colors of its own, a request brings back the default tint, even though the request
    // with the red one is still open.
    effects.ColorizeScreen(FadeIn, 1, 0.1f);
    EXPECT_EQ(colors.GetMaterial().GetColor("_Color1"), usual);
    effects.SetColorizeEffectUsages(1); // of two: the next fade-out is the last
    camera.SetActive(false);            // as it is behind a blurred background
    // Goes through `Main` instead of `effects`, to check that the camera's effects are found while
    // the camera is inactive. The fade-out asked for now must still end after the camera is active
    // again.
    CameraEffects::Main()->ColorizeScreen(FadeOut, 0, 0.1f);
    camera.SetActive(true);
    world.Run(1);
    EXPECT_FALSE(colors.IsEnabled());
}

TEST_F(CameraEffectsTest, AShakeEndsWithTheOriginalRotation)
{
    CameraShaker& shaker = *camera.GetComponent<CameraShaker>();
    shaker.BigShake();
    world.Run(0.1);
    // The quaternion (1, 0, 0, 0) is no rotation.
    EXPECT_NE(camera.GetTransform().GetRotation(), Quaternion(1, 0, 0, 0));
    shaker.Shake(); // is ignored, since the camera still shakes
    world.Run(0.6);
    // The comparison is exact: the shake has to put the rotation back, and not just fade to
    // something close to it.
    EXPECT_EQ(camera.GetTransform().GetRotation(), Quaternion(1, 0, 0, 0));
}

TEST_F(CameraEffectsTest, EachEffectChangesThePictureUntilItEnds)
{
    SceneObject& ground = SceneObject::Create("ground");
    ground.AddComponent<Sprite>().SetSprite("scenery_menu");
    const auto sample = [](const char* name) {
        const auto picture = Screen::Capture();
        picture->WritePng(std::filesystem::path("build/screens") / (std::string(name) + ".png"));
        return picture->Sample(0.5f, 0.5f);
    };
    const Color plain = sample("pass_none");
    effects.DarkenScreen(FadeIn, 0.75f, 0);
    world.Run(0.1);
    const Color dark = sample("pass_darkness");
    EXPECT_LT(dark.g, plain.g);
    // Ending the darkness before the tint begins, with no frame in between, keeps the next sample
    // to one effect. Otherwise a leftover darkness could make it differ from `plain`.
    effects.DarkenScreen(FadeOut, 0, 0);
    effects.ColorizeScreen(FadeIn, 1, 0);
    world.Run(0.1);
    EXPECT_NE(sample("pass_colors"), plain);
    effects.ColorizeScreen(FadeOut, 0, 0);
    effects.SetShockWave(/*time=*/1.2f, /*enabled=*/true); // the wave is on its way to the edges
    world.Run(0.1);
    sample("pass_wave"); // only saves the picture: its middle, which is sampled, may look as before
    effects.SetShockWave(/*time=*/0, /*enabled=*/false);
    EXPECT_EQ(sample("pass_none"), plain);
}

TEST_F(CameraEffectsTest, ABlurredBackgroundFillsAResizedWindow)
{
    SceneObject& object = AuthoredFiles::Make("blur");
    object.GetComponent<FullScreenBlur>()->CaptureAndBlurBackground();
    world.Run(0.5);
    const MeshRenderer& shown = *object.GetComponent<MeshRenderer>();
    EXPECT_NEAR(shown.GetLocalBounds().GetSize().x, 750, 1);
    Screen::SetSize({1334, 667}); // twice as wide as high, and the height always shows 1334 units
    EXPECT_NEAR(shown.GetLocalBounds().GetSize().x, 2 * 1334, 1);
    EXPECT_EQ(shown.GetSharedMaterial().GetMainTexture()->GetWidth(), 1334 / 4)
        << "the picture isn't a quarter as wide as the window";
    // No frame has run since the window was resized, so a fade that had started again would still
    // be near 0.
    EXPECT_GT(shown.GetSharedMaterial().GetFloat("_Blend"), 0.7f) << "the background fades in again";
}
