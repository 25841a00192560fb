/*
 * Checks the two dimmers that darken the screen around a few chosen objects, one for matches and
 * one for the menus. Both put the chosen objects on the layer "_MaskedUI" and later return them to
 * the layer they had, so the tests read the layers to tell what is bright. Each dimmer is
 * instantiated, and the world runs briefly, before it is used through `Instance()`. Most checks
 * concern calls that come while an earlier one is still in effect or fading.
 */
#include "effects/screen/CameraEffects.h"
#include "match/popups/Dimmer.h"
#include "platform/drawing/Camera.h"
#include "platform/drawing/Screen.h"
#include "platform/drawing/TextMesh.h"
#include "platform/touch/Touch.h"
#include "services/boosters/BoosterEnums.h"
#include "tests/support/MatchOfTest.h"
#include "ui/shades/DimmerMenu.h"

#include <gtest/gtest.h>

// Tests wait 0.1 seconds to look into the middle of a fade, and longer to see what it leaves.
constexpr float FadeSeconds = 0.2f;

TEST(Dimmer, KeepsWhatThePlayerMayChooseBright)
{
    MatchOfTest match;
    SceneObject::Instantiate("menu_cameras");
    SceneObject& object = SceneObject::Instantiate("dimmer");
    match.world.Run(0.1);
    Dimmer& dimmer = *Dimmer::Instance();
    // The dimmer is given this tile several times, and the tile is destroyed below while it is
    // still bright.
    const Ref<SceneObject> tile = match.Deal(u'E').GetObject();
    const Ref<SceneObject> other = match.Deal(u'R').GetObject();
    const Transform& message = object.Find("ui/message")->GetTransform();
    int pressed = 0; // how often the button below the message was pressed
    const auto dim = [&](BoosterTargetMask targets, std::string_view title) {
        dimmer.Dim(*Camera::Main(), FadeSeconds, {tile}, "Choose a letter", targets, title, [&] { ++pressed; });
        match.world.Run(1);
    };

    const auto tapButton = [&] {
        Touch::Tap(0, -585);
        match.world.Run(1);
    };

    dim(BoosterTargetMask::PlayedTiles, "Done");
    EXPECT_EQ(message.GetLocalPosition().y, 0)
        << "the message has moved, although it covers no tile of the player's move";
    EXPECT_EQ(tile->GetLayer(), "_MaskedUI");
    EXPECT_NE(other->GetLayer(), "_MaskedUI");
    EXPECT_TRUE(dimmer.IsVisible());
    Screen::Save("dimmer");
    match.Lay(4, 4, u'A'); // where the message is
    // A second call mustn't darken the screen further, and one tap must close both.
    dim(BoosterTargetMask::PlayedTiles, "Done");
    EXPECT_EQ(message.GetLocalPosition().y, 550) << "the message covers a tile of the player's move";

    tapButton();
    tapButton();
    EXPECT_EQ(pressed, 1) << "the second tap has pressed the button, which had disappeared";
    EXPECT_FALSE(dimmer.IsVisible());
    // The second `Dim` found the tile on "_MaskedUI" already, so the layer to return to must be
    // the one from before the first.
    EXPECT_EQ(tile->GetLayer(), "_BoardUI");

    dim(BoosterTargetMask::PlayerHand, "");
    dimmer.UnDim();
    match.world.Run(0.1);
    EXPECT_TRUE(message.GetObject().IsActive()) << "the message disappeared without its animation";
    match.world.Run(0.3);
    EXPECT_FALSE(message.GetObject().IsActive());
    EXPECT_EQ(tile->GetLayer(), "_MaskedUI") << "the tile became dark before the rest was bright again";
    // Comes while the tile is still on "_MaskedUI" after `UnDim`. The old tile must lose its
    // brightness within this call, without waiting for the fade.
    dimmer.Dim(*Camera::Main(), FadeSeconds, {other}, /*infoMessageText=*/"", BoosterTargetMask::None,
               /*doneButtonTitle=*/"", /*onDoneButtonPressed=*/{});
    EXPECT_EQ(tile->GetLayer(), "_BoardUI") << "the tile is still bright, though another one is to be chosen";
    match.world.Run(1);
    EXPECT_EQ(other->GetLayer(), "_MaskedUI");
    dimmer.UnDim();

    // Again no time has passed since `UnDim`, so this interrupts a fade.
    dim(BoosterTargetMask::PlayerHand, "");
    // The tile laid on the board is where the message is, but the message gives way just when
    // played tiles are the targets.
    EXPECT_EQ(message.GetLocalPosition().y, 0);
    tapButton();
    EXPECT_TRUE(dimmer.IsVisible()) << "there is a button, although it has no title";
    // `UnDim` must cope with a chosen object that no longer exists. It also ends `IsVisible` at
    // once, before any time passes.
    tile->Destroy();
    dimmer.UnDim();
    EXPECT_FALSE(dimmer.IsVisible());
}

TEST(DimmerMenu, HasTheZoomOfTheMainCameraOnNarrowPhones)
{
    World world;
    Screen::SetSize({600, 1334});
    SceneObject::Instantiate("menu_cameras");
    const SceneObject& dimmer = SceneObject::Instantiate("dimmer_menu");
    world.Run(0.1);
    // Makes the comparison below meaningful: at a zoom of 1, a camera that ignores the size of the
    // screen would pass too.
    EXPECT_LT(Camera::Main()->GetZoom(), 1);
    EXPECT_EQ(dimmer.Find("camera")->GetComponent<Camera>()->GetZoom(), Camera::Main()->GetZoom());
}

TEST(DimmerMenu, ClosesByATapAfterTheGivenSeconds)
{
    World world;
    SceneObject::Instantiate("menu_cameras");
    SceneObject::Instantiate("dimmer_menu");
    SceneObject& card = SceneObject::Create("card");
    // The card gets a layer of its own and the button keeps "Default", so the end of the test
    // shows that each returns to its own.
    card.SetLayer("_MainPopup");
    SceneObject& button = SceneObject::Create("button");
    world.Run(0.1);
    int closed = 0;
    DimmerMenu& dimmer = *DimmerMenu::Instance();
    constexpr bool CloseWithShade = true, StayOpen = false;
    constexpr int ClosableAfterSeconds = 2;
    dimmer.Dim(*Camera::Main(), FadeSeconds, {card, button}, CloseWithShade, ClosableAfterSeconds, [&] { ++closed; });
    Touch::Tap(0, 0);
    world.Run(1.5);
    EXPECT_EQ(closed, 0) << "a tap that came too early has closed the dimmer";
    EXPECT_EQ(button.GetLayer(), "_MaskedUI");
    // The first tap came at 0 seconds. With this wait 2.5 have passed, more than the 2 after which
    // a tap may close the dimmer.
    world.Run(1);
    Touch::Tap(0, 0);
    world.Run(1);
    EXPECT_EQ(closed, 1);
    EXPECT_EQ(card.GetLayer(), "_MainPopup");
    EXPECT_EQ(button.GetLayer(), "Default");
    EXPECT_EQ(CameraEffects::Main()->GetColorizeEffectUsages(), 0) << "the menus are still tinted";

    // With 0 seconds a tap would count at once, so it is `StayOpen` that keeps the dimmer open
    // here.
    dimmer.Dim(*Camera::Main(), FadeSeconds, {card}, StayOpen, /*closableAfterTime=*/0, /*onCloseCallback=*/{});
    world.Run(1);
    Touch::Tap(0, 0);
    world.Run(1);
    EXPECT_EQ(card.GetLayer(), "_MaskedUI") << "a tap has closed the dimmer";
    constexpr bool KeepTint = false; // `runColorizeEffect`
    // The count of usages was 0 before this second `Dim`, so the 1 below is the tint that it added
    // and `UnDim` left.
    dimmer.UnDim(KeepTint);
    EXPECT_EQ(CameraEffects::Main()->GetColorizeEffectUsages(), 1)
        << "the tint was removed, although the caller wants to keep it";
}
