/*
 * Runs a scene without a window by stepping a simulated world, and follows one letter's glow
 * through a full cycle: dark, lit while the screen darkens, dark again, and lit once more after a
 * tap. Two pictures are saved on the way.
 */
#include "effects/screen/ScreenDarkenEffect.h"
#include "platform/drawing/Screen.h"
#include "platform/drawing/Sprite.h"
#include "platform/objects/Scenes.h"
#include "platform/objects/Template.h"
#include "platform/objects/World.h"
#include "platform/sound/Audio.h"
#include "platform/touch/Touch.h"

#include <gtest/gtest.h>

// The same scene without a screen, by hand and as pictures.
TEST(Demonstration, LightsTheWordAgainWhenTheButtonIsTouched)
{
    World world;
    Scenes::Load("demonstration");
    world.Run(1.2);
    EXPECT_EQ(Template::Faults(), std::vector<std::string>{});
    EXPECT_EQ(Audio::CountPosted("TILE_LAND"), 8);
    const auto glow = [] { return Scenes::Find("demonstration/word/K/glow")->GetComponent<Sprite>()->GetAlpha(); };
    const auto darkness = [] { return Scenes::FindComponent<ScreenDarkenEffect>()->GetBlend(); };
    EXPECT_EQ(glow(), 0);

    EXPECT_TRUE(world.RunUntil([&] { return glow() == 1; }, 5));
    EXPECT_GT(darkness(), 0.5f);
    Screen::Save("demonstration");
    // The glow must be out before the tap below, or the last wait would succeed at once and prove
    // nothing.
    EXPECT_TRUE(world.RunUntil([&] { return glow() == 0 && darkness() == 0; }, 5));
    Screen::Save("demonstration_rest");

    Touch::Tap(0, -390);
    EXPECT_TRUE(world.RunUntil([&] { return glow() == 1; }, 5));
}
