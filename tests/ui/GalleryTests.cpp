/*
 * Uses a scene of widgets as a player would: taps, the back key and the mouse push and pop views,
 * and the tests look at the view on top of the stack, the number of tint requests and the recorded
 * answers. The fixture loads the scene and connects its buttons, so each test starts at
 * `gallery_root`. Views open and close over time, so the world has to run between an input and the
 * check of its result, except where a test acts in the middle of a change on purpose.
 */
#include "effects/screen/CameraEffects.h"
#include "platform/device/RecordingDevice.h"
#include "platform/drawing/Renderer.h"
#include "platform/drawing/Screen.h"
#include "platform/drawing/Sprite.h"
#include "platform/log/Log.h"
#include "platform/objects/Random.h"
#include "platform/objects/Scenes.h"
#include "platform/objects/Template.h"
#include "platform/touch/ClickableItem.h"
#include "platform/touch/Touch.h"
#include "ui/alerts/Alert.h"
#include "ui/navigation/NavigationManager.h"
#include "ui/shades/BlockerSpinnerView.h"

#include <gtest/gtest.h>

namespace {

constexpr bool CloseByTapBeside = true, NeedAnswer = false; // `shadeDismissal` of an alert

// The scene `WidgetGallery`, used by touch.
struct GalleryTest : testing::Test {
    World world;
    Log::Capture log;
    NavigationManager* navigation = nullptr;
    std::vector<Alert::AlertButtonType> answers;

    // Called in the body, when all members exist: `log` already listens, so messages from loading
    // are captured, too.
    GalleryTest() { Load(); }
    // Can be called again in the middle of a test. `navigation` has to be set before the handlers
    // are added, because it is passed as their owner.
    void Load()
    {
        Scenes::Load("WidgetGallery");
        world.Run(0.5);
        EXPECT_EQ(Template::Faults(), std::vector<std::string>{});
        navigation = NavigationManager::Instance();
        // The handlers capture `this` and read `navigation` only when they run, so they use the
        // manager of the latest load.
        OnClick("gallery_root/buttons/page", [this] { navigation->Push(View("gallery_page")); });
        OnClick("gallery_root/buttons/popup", [this] { navigation->Push(View("gallery_popup")); });
        OnClick("gallery_root/buttons/ask", [this] { Ask(); });
        OnClick("gallery_page/popup", [this] { navigation->Push(View("gallery_popup")); });
        OnClick("gallery_popup/close", [this] { navigation->Pop(); });
        OnClick("gallery_popup/ask", [this] { Ask(); });
    }

    ViewController& View(std::string_view name) { return *Scenes::Find(name)->GetComponent<ViewController>(); }
    void OnClick(std::string_view path, std::function<void()> function)
    {
        Scenes::Find(path)->GetComponent<ClickableItem>()->OnClick.Add(navigation, std::move(function));
    }
    // A tap beside this alert closes it without an answer, so `answers` grows only after a choice
    // of yes or no.
    void Ask()
    {
        Alert::Instance()->ShowYesNoAlert("Leave the table?", "Your opponent wins the match, and your energy is gone.",
                                          CloseByTapBeside,
                                          [this](Alert::AlertButtonType answer) { answers.push_back(answer); });
    }
    // The default of one second lets a view finish opening or closing, so that the next tap
    // doesn't meet a moving one.
    void Tap(float x, float y, double wait = 1)
    {
        Touch::Tap(x, y);
        world.Run(wait);
    }
    std::string Top() const { return navigation->CurrentView()->GetObject().GetName(); }
    // The shades' requests to tint the screen, one for each open popup with a shade.
    int CountTints() const { return CameraEffects::Main()->GetColorizeEffectUsages(); }
};

} // namespace

TEST_F(GalleryTest, OpensAndClosesViewsByTouchAndBackKey)
{
    Screen::Save("gallery_root");
    Tap(-160, 312); // next page
    EXPECT_EQ(Top(), "gallery_page");
    EXPECT_FALSE(View("gallery_root").GetObject().IsActive());

    Tap(0, -260); // popup
    EXPECT_EQ(Top(), "gallery_popup");
    EXPECT_EQ(CountTints(), 1);
    Screen::Save("gallery_popup");
    Tap(100, -300); // a button of the page, which the popup covers
    EXPECT_EQ(Top(), "gallery_popup");

    Tap(0, -210); // ask
    EXPECT_EQ(Top(), "alert");
    EXPECT_EQ(CountTints(), 2);
    Screen::Save("gallery_alert");
    Tap(0, 600); // beside the alert
    EXPECT_EQ(Top(), "gallery_popup");
    EXPECT_EQ(CountTints(), 1);
    EXPECT_EQ(answers.size(), 0u);

    Tap(0, -210);           // ask
    // The second tap comes 0.05 seconds later, while the alert is still closing. It must neither
    // answer again nor reach the popup below.
    Touch::Tap(-150, -190); // yes, twice
    world.Run(0.05);
    Tap(-150, -190);
    EXPECT_EQ(answers, std::vector{Alert::AlertButtonType::Primary});
    EXPECT_EQ(Top(), "gallery_popup");

    // The first press closes the popup, the second the page. Neither view that appears has a
    // shade, so no tint request may be left.
    for (const char* top : {"gallery_page", "gallery_root"}) {
        Touch::PressBack();
        world.Run(1);
        EXPECT_EQ(Top(), top);
        EXPECT_EQ(CountTints(), 0);
    }
    // At the root there is nothing to pop, so the key leaves the game: on Android by moving it to
    // the background, on Linux by quitting.
    RecordingDevice::Current().platform = "android";
    Touch::PressBack();
    world.Run(1);
    EXPECT_EQ(RecordingDevice::Current().movesToBackground, 1);
    EXPECT_FALSE(world.WantsToQuit());
    RecordingDevice::Current().platform = "linux";
    Scenes::SetFocus(true);
    // The key must be ignored for a while after the focus returns. A guard that simply counted
    // this frame's 3 seconds would have run out before the press that follows.
    world.Step(/*seconds=*/3); // the first frame after a long halt
    Touch::PressBack();
    world.Run(2);
    EXPECT_FALSE(world.WantsToQuit()) << "a key that was still held when the window got the focus has closed the game";
    Touch::PressBack();
    world.Run(1);
    EXPECT_TRUE(world.WantsToQuit());
}

TEST_F(GalleryTest, ButtonsUnderTheMouseAreLighter)
{
    // Returns the names of all buttons whose face has the lighter shader, "lit".
    const auto lighterButtons = [this] {
        world.Run(0.05);
        std::string names;
        // Inactive sprites are included, so a hidden button that stayed lit is found as well. The
        // names are joined without a gap; a result of one name therefore means that just one
        // button is lit.
        for (const Sprite* face : Scenes::FindComponents<Sprite>(IncludeInactive))
            if (face->GetSharedMaterial().GetShaderName() == "lit") names += face->GetObject().GetParent()->GetName();
        return names;
    };
    const auto lighterButtonsAt = [&](float x, float y) {
        Touch::Move(x, y);
        return lighterButtons();
    };
    EXPECT_EQ(lighterButtonsAt(160, 188), "") << "a disabled button is lighter";
    EXPECT_EQ(lighterButtonsAt(160, 312), "popup");
    constexpr int SecondFinger = 1;
    // The mouse still rests on the button, so it is this touch with another finger that must end
    // the lighter look. The next move brings it back, although it leads to the same place.
    Touch::Tap(-160, 600, SecondFinger);
    EXPECT_EQ(lighterButtons(), "") << "a button is still lighter after a touch elsewhere";
    EXPECT_EQ(lighterButtonsAt(160, 312), "popup");
    Screen::Save("gallery_mouse");
    Tap(160, 312);
    EXPECT_EQ(lighterButtonsAt(160, 312), "") << "a button that a popup covers is lighter";
    EXPECT_EQ(lighterButtonsAt(275, 250), "close");
    // Checked after only 0.05 seconds, while the popup is still closing: the button under the
    // mouse must lose its light at once, not when the popup is gone.
    Touch::PressBack();
    EXPECT_EQ(lighterButtons(), "");
    world.Run(1);
    EXPECT_EQ(lighterButtonsAt(160, 312), "popup");
    constexpr float OutsideTheWindow = 13340;
    EXPECT_EQ(lighterButtonsAt(0, OutsideTheWindow), "")
        << "a button is lighter although the mouse has left the window";
}

TEST_F(GalleryTest, HiddenCardsAreDrawnWithFlames)
{
    const auto materialValue = [](std::string_view card, std::string_view value) {
        const SceneObject& face = *Scenes::Find("gallery_root/" + std::string(card) + "/face");
        return face.GetComponent<Renderer>()->GetMaterial().GetFloat(value);
    };
    // Loading took 0.5 seconds, so the first look comes at 1.5 seconds and the second at 4. The
    // third flame is still at 0 in the first look; by the second one all three must have reached
    // 1.
    world.Run(1);
    EXPECT_LT(materialValue("bobbing", "_BackgroundPulse"), 0.8f) << "the background doesn't pulse";
    EXPECT_EQ(materialValue("rising", "_SpriteDissolve3"), 0) << "the last flame is visible from the start";
    world.Run(2.5);
    for (const char* flame : {"_SpriteDissolve1", "_SpriteDissolve2", "_SpriteDissolve3"})
        EXPECT_EQ(materialValue("rising", flame), 1) << flame;
    Screen::Save("gallery_cards");
}

TEST_F(GalleryTest, AlertsWaitUntilNoOtherViewIsOpening)
{
    // The page is still opening when both errors arrive, so they have to wait. The second replaces
    // the first: there is one button, and one tap on it leads back to the page.
    navigation->Push(View("gallery_page"));
    Alert::Instance()->ShowSimpleError("First", "gone");
    Alert::Instance()->ShowSimpleError("Second", "stays");
    world.Run(1.5);
    EXPECT_EQ(Top(), "alert");
    EXPECT_EQ(Scenes::Find("alert/buttons")->GetChildCount(), 1u) << "the replaced alert has left its button";
    Tap(0, -190); // OK
    EXPECT_EQ(Top(), "gallery_page");

    // An answer may lead to the next question.
    Alert::Instance()->ShowYesNoAlert("A", "a", NeedAnswer, [](Alert::AlertButtonType) {
        Alert::Instance()->ShowAlertOneLinkButton("B", "b", "alert.ok", "https://tarnwick.example/help");
    });
    world.Run(1);
    Tap(0, 600); // beside the alert
    EXPECT_EQ(Top(), "alert") << "a tap beside the alert has closed it";
    // The longer wait covers two changes: A closes, and B, requested by the callback of A, opens.
    Tap(150, -190, 1.5); // no
    EXPECT_EQ(Top(), "alert") << "the answer didn't lead to the next question";
    Tap(0, -190); // the link
    EXPECT_EQ(RecordingDevice::Current().openedAddresses, std::vector<std::string>{"https://tarnwick.example/help"});
    EXPECT_EQ(Top(), "alert") << "the link's button has closed the alert";

    // Without actions the alert is refused with a message, even if a tap beside could close it.
    Alert::Instance()->Show("text", "title", /*actions=*/{}, CloseByTapBeside);
    EXPECT_TRUE(log.Contains("Will not display modal alert with missing action"));
}

TEST_F(GalleryTest, TheBlockerClosesAfterItHasOpened)
{
    BlockerSpinnerView& blocker = *BlockerSpinnerView::Instance();
    blocker.ShowBlocker();
    world.Run(0.1);
    // Comes in the middle of the opening, so the request has to be remembered until the blocker
    // can close. If it were dropped, the blocker would stay open.
    blocker.CloseBlocker();
    EXPECT_EQ(Top(), "blocker_spinner");
    world.Run(2);
    EXPECT_EQ(Top(), "gallery_root");

    blocker.ShowBlocker();
    world.Run(1);
    blocker.CloseBlocker();
    world.Run(0.1);
    blocker.ShowBlocker(); // for another request, while the blocker is still closing
    world.Run(2);
    EXPECT_EQ(Top(), "blocker_spinner");
    Screen::Save("blocker");
    Touch::PressBack();
    Tap(0, 600); // the shade
    EXPECT_EQ(Top(), "blocker_spinner") << "the player has closed the blocker";
    // The alert now lies above the blocker, so popping the top of the stack would close the wrong
    // view. The blocker must go from below while the alert stays.
    Ask();
    world.Run(1);
    blocker.CloseBlocker();
    world.Run(1);
    EXPECT_EQ(Top(), "alert");
    EXPECT_FALSE(View("blocker_spinner").GetObject().IsActive()) << "the blocker is still open below the alert";
}

TEST_F(GalleryTest, TheShadeStaysUntilItsPopupCloses)
{
    navigation->Push(View("gallery_popup"));
    world.Run(1);
    View("alert").useModalShade = false;
    navigation->Push(View("alert"));
    world.Run(1);
    EXPECT_TRUE(CameraEffects::Main()->IsColorEffectVisible())
        << "a popup without a shade has removed the shade of the one below";
    // The count falls to 0 while the popup's shade is still in use. When the popup closes, its
    // request is no longer counted, and the tint must end hidden all the same.
    CameraEffects::Main()->SetColorizeEffectUsages(0); // as the end of a tutorial does
    navigation->Pop();
    world.Run(1);
    navigation->Pop();
    world.Run(1);
    EXPECT_FALSE(CameraEffects::Main()->IsColorEffectVisible());
}

// Whatever the player and the game do at the same time, all animations must end, and every view must close again.
TEST_F(GalleryTest, RandomPushesPopsAndTapsLeaveNoViewStuck)
{
    const char* views[] = {"gallery_root", "gallery_page", "gallery_popup", "alert"}; // the root is never pushed
    for (int32_t seed = 1; seed <= 5; ++seed) {
        // The fixed seed makes the inputs repeatable, so a seed named by a failure can be played
        // again.
        Random::Seed(seed);
        for (int i = 0; i < 200; ++i) {
            switch (Random::Range(0, 6)) {
            case 0:
                // `Range` has to leave out its upper bound here, as the last index is 3. The view
                // may already be on the stack or still be closing.
                navigation->Push(View(views[Random::Range(1, 4)]));
                break;
            case 1:
                navigation->Pop();
                break;
            case 2:
                // This view may lie in the middle of the stack or not be on it at all.
                navigation->Pop(View(views[Random::Range(1, 4)]));
                break;
            case 3:
                Touch::PressBack();
                break;
            case 4:
                Ask();
                break;
            default:
                Touch::Tap(Random::Range(-300.0f, 300.0f), Random::Range(-600.0f, 600.0f));
            }
            for (int frames = Random::Range(0, 30); frames > 0; --frames)
                world.Step();
            // Happens at i = 25, 75, 125 and 175, so 24 more rounds follow the last load and leave
            // views in disorder again.
            if (i % 50 == 25) Load(); // with any view open
        }
        world.Run(4);
        ASSERT_FALSE(navigation->IsRunningViewAction()) << seed;
        const ViewController& top = *navigation->CurrentView();
        EXPECT_TRUE(top.GetObject().IsActive()) << seed;
        // The view on top decides: a page that covers popups must have no tint, and a popup must
        // have one.
        EXPECT_EQ(CountTints() > 0, top.isPopup) << seed;

        while (navigation->StackSize() > 1) {
            navigation->Pop();
            world.Run(1);
        }
        EXPECT_EQ(CountTints(), 0) << seed;
        EXPECT_FALSE(CameraEffects::Main()->IsColorEffectVisible()) << seed;
        EXPECT_EQ(Top(), "gallery_root");
        EXPECT_TRUE(View("gallery_root").GetObject().IsActive()) << seed;
    }
}
