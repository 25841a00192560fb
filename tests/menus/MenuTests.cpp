/*
 * Drives the pager, the tab bar, the navigation and the PLAY button with simulated touches and
 * checks the state in which they come to rest. The tests of PagerTest build a small menu from JSON
 * templates, whose simple measures allow exact positions to be compared. The other tests load the
 * real scene "Main" and accept the terms before they begin. Touches and calls only start a
 * movement, so each test then runs the world: briefly to look at or disturb the movement, longer
 * to see its end.
 */
#include "home/PlayButtonDoors.h"
#include "menus/MenuScroller.h"
#include "menus/TabBar.h"
#include "platform/device/RecordingDevice.h"
#include "platform/drawing/Camera.h"
#include "platform/drawing/Screen.h"
#include "platform/drawing/Sprite.h"
#include "platform/objects/Random.h"
#include "platform/sound/Audio.h"
#include "platform/touch/Touch.h"
#include "services/player/UserMethods.h"
#include "tests/support/AuthoredFiles.h"
#include "tests/support/PhoneOfTest.h"
#include "ui/navigation/NavigationManager.h"
#include "ui/scrolling/ScrollRectWithBounce.h"
#include "ui/texts/LanguageSelection.h"

namespace {

// Three pages, of which the middle one is shown.
struct PagerTest : testing::Test {
    static constexpr float PageDistance = 610; // from one page to the next

    // Members are constructed in the order of their declaration and destroyed in the reverse
    // order. The templates therefore exist before the world does, and outlive it.
    AuthoredFiles files{{"templates/camera.json", R"({"components": [{"type": "Camera"}, {"type": "InputCamera"}]})"},
                        {"templates/tab.json",
                         R"({"components": [{"type": "BoxCollider"}, {"type": "ClickableItem"}, {"type": "TabBarButton",
            "m_uiItem": ".", "m_boxCollider": ".", "m_icon": "icon", "m_title": "title"}], "children": [
            {"name": "icon", "components": [{"type": "Sprite"}]}, {"name": "title", "components": [{"type": "TextMesh"}]}]})"},
                        {"templates/menu.json", R"({"components": [
            {"type": "NavigationManager", "rootViewController": "pages/b"},
            {"type": "MenuScroller", "m_views": ["pages/a", "pages/b", "pages/c"], "m_currentPage": 1, "m_container": "pages",
             "m_tabBar": "tabs", "backgroundUIItem": "ground"}],
            "children": [
            {"name": "ground", "position": [0, 0, 9], "components": [{"type": "BoxCollider", "m_size": [2000, 2000]}, {"type": "ClickableItem"}]},
            {"name": "pages", "children": [{"name": "a", "components": [{"type": "ViewController"}]},
                {"name": "b", "components": [{"type": "ViewController"}]}, {"name": "c", "components": [{"type": "ViewController"}]}]},
            {"name": "tabs", "position": [-375, -667, 0], "components": [{"type": "TabBar", "m_selectImage": "tabs/marker",
                "m_menuScroller": ".", "m_buttons": ["tabs/a", "tabs/b", "tabs/c"]}], "children": [
                {"name": "marker", "components": [{"type": "SlicedSprite"}]},
                {"template": "tab", "name": "a", "set": {"..m_tabBar": "tabs"}},
                {"template": "tab", "name": "b", "set": {"..m_tabBar": "tabs"}},
                {"template": "tab", "name": "c", "set": {"..m_tabBar": "tabs"}}]}]})"}};
    World world;
    // Set by the constructor, after the templates and the world are there. The fixture doesn't
    // delete it.
    SceneObject* menu = nullptr;

    PagerTest()
    {
        AuthoredFiles::Make("camera");
        menu = &AuthoredFiles::Make("menu");
        // Gives the pager and the tabs time to take their places before a test touches them.
        world.Run(0.5);
    }
    // The position is relative to the parent. For "pages" it is how far the pager has moved them,
    // and for a tab it is the distance from the left edge of the screen, since "tabs" lies at -375
    // in a window that is 750 wide.
    float XOf(std::string_view path) const { return menu->Find(path)->GetTransform().GetLocalPosition().x; }
    // The finger stays down.
    void Swipe(float distance, int frames)
    {
        // The finger goes down in the middle and moves evenly, so fewer frames mean a faster
        // swipe: -200 in 20 frames is 10 per frame, but in 4 frames it is 50.
        Touch::Press(0, 0);
        // The press gets a frame of its own. Otherwise the first thing the world saw would be a
        // finger that has already moved.
        world.Step();
        for (int frame = 1; frame <= frames; ++frame) {
            Touch::Move(distance * static_cast<float>(frame) / static_cast<float>(frames), 0);
            world.Step();
        }
    }
    // Lifts the finger. If it rests before that, the pages have no speed any more.
    void Release(double restingSeconds = 0)
    {
        world.Run(restingSeconds);
        Touch::Release();
        // Long enough for the pages to slide to their place, so that ExpectAtRest can follow
        // directly.
        world.Run(2);
    }
    // Checks that pager, navigation and active pages agree. The position is compared without
    // tolerance: page 2 must lie at exactly -1220, so a slide has to end on its target and not
    // just near it.
    void ExpectAtRest(int page, std::string_view name) const
    {
        EXPECT_EQ(MenuScroller::Instance()->GetCurrentPage(), page);
        EXPECT_FALSE(MenuScroller::Instance()->IsScolling());
        EXPECT_EQ(XOf("pages"), -PageDistance * static_cast<float>(page));
        EXPECT_EQ(NavigationManager::Instance()->GetRootViewController()->GetObject().GetName(), name);
        // As `name` is a string_view, the comparison is one of characters and not of addresses.
        for (const char* other : {"a", "b", "c"})
            EXPECT_EQ(menu->Find("pages")->Find(other)->IsActive(), other == name) << "page " << other;
    }
};

// Opens the menus as a new player.
void OpenMenu(World& world)
{
    // The world must have been constructed by the caller, who also keeps it alive. Afterwards the
    // home page is shown and the menus take touches.
    Scenes::Load("Main");
    world.Run(1);
    Touch::Tap(0, -240); // accepts the terms
    world.Run(3);
    EXPECT_EQ(Template::Faults(), std::vector<std::string>{});
}

// Taps a fixed spot, so the home page must be the one that is shown. Callers run the world
// afterwards to see what the tap has started.
void TapPlay() { Touch::Tap(0, -44); }

} // namespace

TEST_F(PagerTest, ASwipeChangesThePageByOneAtMost)
{
    ExpectAtRest(1, "b");
    Swipe(-200, 20);
    // The finger is still down, so the pages lie at -610 - 200 = -810.
    EXPECT_EQ(XOf("pages"), -PageDistance - 200) << "the pages don't follow the finger";
    // The neighbour must be active as soon as the pages move, or the swipe would uncover an empty
    // space.
    EXPECT_TRUE(menu->Find("pages/c")->IsActive());
    // After the rest only the distance counts: 200 is less than half of a page, 305, so the pager
    // goes back.
    Release(0.4);
    ExpectAtRest(1, "b"); // this page is nearer
    Swipe(-200, 4);       // as far as before, but faster
    Release();
    ExpectAtRest(2, "c");
    Swipe(-100, 20);
    // The pages are at -1220 and the finger has moved by -100, which gives -1270.
    EXPECT_EQ(XOf("pages"), -2 * PageDistance - 100 / 2)
        << "beyond the last page, the pages don't follow the finger at half its speed";
    Release(0.4);
    ExpectAtRest(2, "c");
    // This swipe is both long and fast, 125 per frame, and still leads only from page 2 to page 1.
    Swipe(500, 4);
    Release();
    ExpectAtRest(1, "b");
    // Checked before the finger is lifted: a movement of 5 is too small to count as a swipe, so
    // the pages mustn't move at all.
    Swipe(5, 2);
    EXPECT_EQ(XOf("pages"), -PageDistance) << "a finger that only taps has moved the pages";
    Release();
}

TEST_F(PagerTest, TheTabsMakeRoomForTheOneOfTheCurrentPage)
{
    // The current page's tab is 40 wider than the others. This moves its middle by 20, and the tabs after it by 40.
    constexpr float ScreenWidth = 750, Width = 170, Left = (ScreenWidth - 3 * Width - 40) / 2;
    // Left is (750 - 510 - 40) / 2 = 100. The tapped spot ignores the additional width of the
    // current tab, but still hits the right one: while page 0 is shown, tapTab(2) taps at 100 +
    // 425 - 375 = 150, and that tab reaches from 105 to 275.
    const auto tapTab = [&](int index) {
        Touch::Tap(Left + (static_cast<float>(index) + 0.5f) * Width - ScreenWidth / 2, -620);
        world.Run(1);
    };
    // Takes how far each tab is moved from where it would be if all were 170 wide. Without
    // additions the middles are at 185, 355 and 525; with the second tab current they are at 185,
    // 375 and 565.
    const auto expectAdditions = [&](std::initializer_list<float> additions) {
        float x = Left + Width / 2;
        char name = 'a';
        for (const float addition : additions) {
            EXPECT_NEAR(XOf(std::string("tabs/") + name++), x + addition, 0.01f);
            x += Width;
        }
    };
    expectAdditions({0, 20, 40});
    EXPECT_NEAR(XOf("tabs/marker"), XOf("tabs/b"), 0.01f);
    tapTab(0);
    ExpectAtRest(0, "a");
    // The first tab is the wide one now. Its own middle moves by 20, and both tabs after it move
    // by 40.
    expectAdditions({20, 40, 40});
    EXPECT_NEAR(XOf("tabs/marker"), XOf("tabs/a"), 0.01f);

    // Disabling the pager must stop the tabs too, since they would otherwise change the page
    // behind its back.
    MenuScroller::Instance()->SetInteractionEnabled(false);
    tapTab(2);
    ExpectAtRest(0, "a");
}

// Swipes, opens popups and changes the page in other ways, at random and also at the same time. Whatever comes, the
// menus must come to rest on one active page, with its tab marked.
TEST(Menu, AlwaysComesToRestOnAPage)
{
    World world;
    OpenMenu(world);
    // These references are kept for all steps, which works because the scene isn't loaded again
    // during the test.
    MenuScroller& pager = *MenuScroller::Instance();
    NavigationManager& navigation = *NavigationManager::Instance();
    const SceneObject& pages = *Scenes::Find("menu/pages");
    ViewController& popup = *Scenes::Find("settings_view")->GetComponent<ViewController>();
    // An ASSERT in a lambda leaves only the lambda, so the loop below has to ask for a fatal
    // failure itself.
    const auto expectRest = [&](int step) {
        // Lets a popup that was pushed last finish opening before the back key is pressed.
        world.Run(1);
        if (navigation.CurrentView()->isPopup) Touch::PressBack();
        // The time covers both the closing of a popup and a slide of the pages that may still be
        // under way.
        world.Run(1.5);
        const int page = pager.GetCurrentPage();
        ASSERT_FALSE(pager.IsScolling()) << "step " << step;
        // The children of "pages" are in the order of the page numbers, so the number gives the
        // name that the navigation must have.
        ASSERT_EQ(navigation.CurrentView()->GetObject().GetName(), pages.GetChild(static_cast<size_t>(page)).GetName())
            << "step " << step;
        for (int other = 0; other < pager.PageCount(); ++other)
            ASSERT_EQ(pages.GetChild(static_cast<size_t>(other)).IsActive(), other == page) << "step " << step;
        // Whatever the size of the window, the current page is centred at x = 0.
        ASSERT_NEAR(pages.GetChild(static_cast<size_t>(page)).GetTransform().GetPosition().x, 0, 0.01f)
            << "step " << step;
        const SceneObject& tabs = *Scenes::Find("menu/tabs");
        constexpr size_t FirstTab = 2; // after the background and the marker
        ASSERT_NEAR(tabs.Find("marker")->GetTransform().GetPosition().x,
                    tabs.GetChild(FirstTab + static_cast<size_t>(page)).GetTransform().GetPosition().x, 0.1f)
            << "step " << step;
    };

    constexpr std::array Windows{Vector2{750, 1334},  Vector2{1080, 2400}, Vector2{768, 1024},
                                 Vector2{1920, 1080}, Vector2{600, 1334},  Vector2{2560, 1080}};
    // Six times 84 is 504, which covers all 500 steps, so step / 84 goes from 0 to 5. With 83 or
    // fewer, the last steps would read beyond the end of Windows.
    constexpr int Steps = 500, StepsInWindow = 84; // in each of the six windows
    // A fixed seed repeats the same sequence in each run, so the step named in a failure can be
    // reached again.
    Random::Seed(7);
    for (int step = 0; step < Steps; ++step) {
        // The window changes without waiting for rest, so the layout may have to adapt in the
        // middle of a slide.
        if (step % StepsInWindow == 0) {
            Screen::SetSize(Windows[static_cast<size_t>(step / StepsInWindow)]);
            world.Step();
        }
        const float distance = Random::Range(-500.0f, 500.0f);
        const int frames = Random::Range(1, 20), page = Random::Range(0, pager.PageCount());
        // The frame is one of those of the swipe, so the popup opens while the finger is down. The
        // other cases ignore it.
        const int popupFrame = Random::Range(0, 3) == 0 ? Random::Range(0, frames) : -1; // -1: none opens
        switch (Random::Range(0, 4)) {
        case 0:
        case 1: // swipes
            Touch::Press(0, -420);
            for (int frame = 0; frame < frames; ++frame) {
                // The first move is at distance 0 and the last one stops a frame short of the
                // whole distance: 400 in 4 frames gives 0, 100, 200 and 300.
                Touch::Move(distance * static_cast<float>(frame) / static_cast<float>(frames), -420);
                if (frame == popupFrame) navigation.Push(popup);
                world.Step();
            }
            Touch::Release();
            break;
        case 2:
            TabBar::Instance()->ChangeTab(page);
            break;
        case 3:
            pager.SetPage(page);
            break;
        }
        // At most half a second, so the next action often meets pages or popups that are still
        // moving.
        world.Run(Random::Range(0.0f, 0.5f));
        // Checks only each fifth step, so that the four between them can disturb one another.
        if (step % 5 == 0) expectRest(step);
        if (HasFatalFailure()) return;
    }
    // The last check in the loop was at step 495. This one covers steps 496 to 499.
    expectRest(Steps);
}

TEST(Menu, OpensItsSettingsInEveryLanguage)
{
    for (const Language language :
         {Language::en, Language::sv, Language::fr, Language::de, Language::it, Language::es}) {
        // Each language gets a world of its own, and is chosen before the scene is loaded, so that
        // the menus are built with its texts.
        World world;
        LanguageSelection::SetAppLanguage(language);
        OpenMenu(world);
        // The position is read from the scene rather than written down, so the tap hits the button
        // wherever the layout has put it.
        const Vector3 settings = Scenes::Find("menu/pages/home/settings")->GetTransform().GetPosition();
        Touch::Tap(settings.x, settings.y);
        world.Run(1);
        EXPECT_EQ(NavigationManager::Instance()->CurrentView()->GetObject().GetName(), "settings_view");
        Screen::Save("settings_" + std::string(EnumeratorName(language)));
    }
}

TEST(Menu, KeepsTheSoundOffAfterARestart)
{
    PhoneOfTest phone;
    // The first tap opens the settings and the second switches the sound off there. Each is
    // followed by a second for the popup or the toggle.
    phone.Tap("menu/pages/home/settings", 1);
    phone.Tap("settings_view/content/rows/sound/toggle", 1);
    EXPECT_EQ(Audio::CountPosted("AUDIO_MUTE"), 1);
    phone.Start(); // the sounds are counted anew
    // Nothing has been tapped since the start, so this event can only come from the stored
    // setting.
    EXPECT_EQ(Audio::CountPosted("AUDIO_MUTE"), 1);
    EXPECT_EQ(Audio::CountPosted("AUDIO_UNMUTE"), 0);
    // The music is started even so. It is the earlier mute that keeps it silent, which is why the
    // order of the events matters.
    EXPECT_GT(Audio::CountPosted("MUSIC_MENU"), 0);
    EXPECT_EQ(Audio::Posted().front().name, "AUDIO_MUTE") << "a sound is heard before it is muted";
}

TEST(Menu, OpensTheDoorsOfPlayAgainWithoutNetwork)
{
    World world;
    OpenMenu(world);
    Screen::Save("menu_new_player");
    const auto* doors = Scenes::FindComponent<PlayButtonDoors>();
    // If the doors didn't take a tap yet, everything after this would fail for the wrong reason,
    // so the test ends here.
    ASSERT_TRUE(doors->IsInteractable());
    // Set after the menus have opened and before the tap, so that only the search for an opponent
    // meets the missing network.
    RecordingDevice::Current().networkReachable = false;
    TapPlay();
    world.Run(1);
    // The doors first show a search, as if all were well. The alert comes only later, within the
    // next two seconds.
    EXPECT_EQ(doors->GetButtonState(), PlayButtonDoors::ButtonStates::LookingForOpponent);
    world.Run(2);
    EXPECT_EQ(NavigationManager::Instance()->CurrentView()->GetObject().GetName(), "alert");
    EXPECT_TRUE(doors->IsInteractable());
    // The first opening was when the menus appeared, the second is the one after the failure.
    EXPECT_EQ(Audio::CountPosted("PLAY_BUTTON_DOORS_OPEN"), 2) << "the doors haven't opened a second time";
}

TEST(Menu, DrawsTheClosedDoorsAboveThePlayButtonHoweverEarlyItIsTapped)
{
    World world;
    OpenMenu(world);
    // Starts the opening over, as OpenMenu has waited until it was done. The tap can then be
    // placed at its very beginning.
    Scenes::FindComponent<PlayButtonDoors>()->ResetButton();
    world.Run(1.6); // the doors begin to open
    TapPlay();
    world.Run(1);
    // The doors have the sorting order 0.
    EXPECT_EQ(Scenes::Find("menu/pages/home/play/button/face")->GetComponent<Sprite>()->GetSortingOrder(), -3)
        << "the button is drawn above its closed doors";
}

TEST(Menu, EnablesPlayAgainIfTheHomePageIsLeftWhileTheDoorsClose)
{
    World world;
    OpenMenu(world);
    const auto* doors = Scenes::FindComponent<PlayButtonDoors>();
    SceneObject& home = *Scenes::Find("menu/pages/home");
    TapPlay();
    // Half a second after the tap the doors are still closing, and the page is disabled in the
    // middle of that.
    world.Run(0.5);
    home.SetActive(false);
    world.Run(0.5);
    // If the pager stayed locked here, the player could neither swipe nor use the tabs, although
    // the doors that locked it are gone from view.
    EXPECT_TRUE(MenuScroller::Instance()->IsInteractionEnabled());
    home.SetActive(true);
    world.Run(3);
    EXPECT_EQ(doors->GetButtonState(), PlayButtonDoors::ButtonStates::Play);
    EXPECT_TRUE(doors->IsInteractable());

    // The number is taken after the doors have come to rest, so that only an opening caused by the
    // popup would change it.
    const int opened = Audio::CountPosted("PLAY_BUTTON_DOORS_OPEN");
    NavigationManager::Instance()->Push(*Scenes::Find("settings_view")->GetComponent<ViewController>());
    world.Run(1);
    Touch::PressBack();
    world.Run(0.6);
    // Shortly after the popup closes PLAY must take taps again. The longer wait that follows would
    // reveal a late opening of the doors.
    EXPECT_TRUE(doors->IsInteractable());
    world.Run(3);
    EXPECT_EQ(Audio::CountPosted("PLAY_BUTTON_DOORS_OPEN"), opened)
        << "the doors have opened again after the settings were closed";
}

TEST(Menu, PressesNoButtonUnderAFingerThatSwipes)
{
    World world;
    OpenMenu(world);
    Touch::Press(0, -44); // on PLAY
    for (int frame = 1; frame <= 6; ++frame) {
        // Moves by 50 in each of six frames, from -50 to -300. The finger began on the button, so
        // only the movement tells the swipe from a tap.
        Touch::Move(static_cast<float>(frame) * -50, -44);
        world.Step();
    }
    Touch::Release();
    world.Run(2);
    EXPECT_EQ(MenuScroller::Instance()->GetCurrentPage(), 3)
        << "the swipe hasn't led from the home page, 2, to the next one";
    // The home page is inactive after the swipe, and a search without IncludeInactive wouldn't
    // find its doors.
    EXPECT_EQ(Scenes::FindComponent<PlayButtonDoors>(IncludeInactive)->GetButtonState(),
              PlayButtonDoors::ButtonStates::Play);
}

TEST(Menu, PlaysTheSoundOfButtonsForTabs)
{
    PhoneOfTest phone;
    // Opening the menus may have played these sounds already, so the test counts from here.
    const int down = Audio::CountPosted("BUTTON_DOWN"), up = Audio::CountPosted("BUTTON_UP");
    phone.Tap("menu/tabs/cards", 1);
    // This changes the page just as a tap does, but must add nothing to the two counts.
    TabBar::Instance()->ChangeTab(3); // without a tap
    phone.world->Run(1);
    EXPECT_EQ(Audio::CountPosted("BUTTON_DOWN"), down + 1) << "the sound wasn't played just for the tapped tab";
    EXPECT_EQ(Audio::CountPosted("BUTTON_UP"), up + 1);
}

TEST(Menu, HasListsThatFillTheirPageAndLetItBeSwiped)
{
    World world;
    OpenMenu(world);
    MenuScroller::Instance()->SetPage(3); // the friends
    // The list is made as a child of the page, and gets its size from the room that the page has.
    SceneObject& list = SceneObject::Instantiate("page_list", Scenes::Find("menu/pages/friends"));
    auto& scroll = *list.GetComponent<ScrollRectWithBounce>();
    // More than fits into the visible area, or there would be nothing to scroll.
    scroll.SetContentLength(3000);
    // The size changes after the list was made, so it must fit itself to the new window and not
    // only when it is created.
    Screen::SetSize({1080, 2400});
    world.Run(0.2);
    const float height = Camera::Main()->GetExtents().Height(), topBar = 143, tabBar = 114;
    // The list fills what the two bars leave, the height less 143 and 114. Its upper end lies 143
    // below the edge of the screen, which is half the height above the middle.
    EXPECT_NEAR(scroll.GetVisibleAreaLength(), height - topBar - tabBar, 0.1f);
    EXPECT_NEAR(list.GetTransform().GetPosition().y, height / 2 - topBar, 0.1f);
    // Drags from the middle in eight equal moves. Which of x and y is greater decides whether the
    // list or the pager takes the finger.
    const auto drag = [&](float x, float y) {
        Touch::Press(0, 0);
        for (int frame = 1; frame <= 8; ++frame) {
            Touch::Move(x * static_cast<float>(frame) / 8, y * static_cast<float>(frame) / 8);
            world.Step();
        }
        Touch::Release();
        world.Run(2);
    };
    // Mostly upwards: the content follows and the page stays. The slight movement of 20 to the
    // side mustn't reach the pager.
    drag(20, 300);
    EXPECT_GT(list.Find("content")->GetTransform().GetLocalPosition().y, 200);
    EXPECT_EQ(MenuScroller::Instance()->GetCurrentPage(), 3);
    // Mostly to the right, which brings back the page before. The finger is on the list, so the
    // list has to pass this drag on.
    drag(300, 20);
    EXPECT_EQ(MenuScroller::Instance()->GetCurrentPage(), 2);
}

TEST(Menu, LetsThePlayerPlayAgainAfterCancellingTheSearch)
{
    World world;
    OpenMenu(world);
    UserMethods::PlayerState().TutorialPlayed = true;
    TapPlay();
    world.Run(2.5); // before a bot is found
    EXPECT_EQ(NavigationManager::Instance()->CurrentView()->GetObject().GetName(), "pregame_view");
    Touch::Tap(0, -240); // cancels the search
    // Leaves time for the view to close and for the doors to open again before PLAY is checked.
    world.Run(4);
    EXPECT_EQ(NavigationManager::Instance()->CurrentView()->GetObject().GetName(), "home");
    EXPECT_TRUE(Scenes::FindComponent<PlayButtonDoors>()->IsInteractable());
    // The second search must get as far as the first, so the cancelled one mustn't leave anything
    // behind that blocks it.
    TapPlay();
    world.Run(2.5); // before a bot is found
    EXPECT_EQ(NavigationManager::Instance()->CurrentView()->GetObject().GetName(), "pregame_view");
}
