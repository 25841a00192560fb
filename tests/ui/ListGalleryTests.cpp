/*
 * Drives a scene with a scrolling list, paged slides, a text field, a language picker and a
 * tooltip, by touch as a player would. The fixture loads the scene and fills it; `Tap` and `Swipe`
 * then send touches and let the world run, because the scene reacts to them over several frames.
 * The first test follows one fixed path and saves pictures on the way. The second mixes random
 * touches with direct calls, then checks that the list and the slides have come to rest at valid
 * positions and still react.
 */
#include "platform/drawing/Screen.h"
#include "platform/drawing/TextMesh.h"
#include "platform/log/Log.h"
#include "platform/objects/Random.h"
#include "platform/objects/Scenes.h"
#include "platform/objects/Template.h"
#include "platform/objects/World.h"
#include "platform/text/Text.h"
#include "platform/touch/ClickableItem.h"
#include "platform/touch/Keyboard.h"
#include "platform/touch/Touch.h"
#include "ui/input/TextInputTW.h"
#include "ui/layout/ScrollLayout.h"
#include "ui/scrolling/ScrollRectWithBounce.h"
#include "ui/texts/LanguageProvider.h"
#include "ui/toolbox/PagingScrollView.h"

#include <gtest/gtest.h>

namespace {

// The scene `ListGallery`, filled as a screen would do it, and used by touch.
struct ListGalleryTest : testing::Test {
    World world;
    Log::Capture log;
    Ref<ScrollRectWithBounce> list;
    Ref<PagingScrollView> slides;
    // Grows only through the click handlers that `FillList` adds, so its size tells whether a
    // touch counted as a tap on a row.
    std::vector<std::string> opened; // the names in the rows that were tapped

    ListGalleryTest()
    {
        Scenes::Load("ListGallery");
        world.Run(0.2);
        EXPECT_EQ(Template::Faults(), std::vector<std::string>{});
        list = Scenes::Find("gallery_lists/list")->GetComponent<ScrollRectWithBounce>();
        slides = Scenes::Find("gallery_lists/slides")->GetComponent<PagingScrollView>();
        FillList();
        // The handler must be there before `SetPageCount`, so that no page appears without its
        // text. Page indexes begin at 0 and days at 1.
        slides->OnPageWillShow.Add(slides.Get(), [](SceneObject& page, int index) {
            page.Find("text")->GetComponent<TextMesh>()->SetText("Reward of day " + std::to_string(index + 1));
        });
        slides->SetPageCount(7);
        world.Step();
    }

    void FillList()
    {
        SceneObject& content = *list->GetObject().Find("content");
        for (const char* name : {"Astrid", "Benoît", "Chiara", "Diego", "Elif", "Frida", "Günter", "Hanna", "Inés",
                                 "Léa", "Mårten", "Zoë"}) {
            SceneObject& row = SceneObject::Instantiate("gallery_row", &content);
            row.Find("name")->GetComponent<TextMesh>()->SetText(name);
            row.Find("state")->GetComponent<TextMesh>()->SetText("Online");
            // The lambda copies the pointer `name`, which points to a string literal and so
            // outlives the loop.
            row.GetComponent<ClickableItem>()->OnClick.Add(&row, [this, name] { opened.push_back(name); });
        }
        // The rows must be placed before the content is measured, since its length depends on
        // where they are. That length then limits how far the list scrolls.
        content.GetComponent<ScrollLayout>()->RepositionChildren();
        list->SetContentLength(list->MeasureContentLength());
    }
    void Tap(float x, float y, double wait = 0.5)
    {
        Touch::Tap(x, y);
        world.Run(wait);
    }
    // Moves the finger in six equal parts, one for each frame, so that the list sees a movement
    // and not a jump. With a distance of 200 that is about 33 units a frame. The finger is lifted
    // while still in motion, so the list may go on moving afterwards.
    void Swipe(Vector2 from, Vector2 distance)
    {
        Touch::Press(from.x, from.y);
        world.Step();
        for (int i = 1; i <= 6; ++i) {
            const Vector2 finger = from + distance * (static_cast<float>(i) / 6);
            Touch::Move(finger.x, finger.y);
            world.Step();
        }
        Touch::Release();
        world.Step();
    }
    std::string TextOf(std::string_view path) { return Scenes::Find(path)->GetComponent<TextMesh>()->GetText(); }
};

} // namespace

TEST_F(ListGalleryTest, ScrollsOpensAndTypesByTouch)
{
    Screen::Save("lists");
    Tap(0, 400); // the first row
    EXPECT_EQ(opened, std::vector<std::string>{"Astrid"});
    Swipe({0, 0}, {0, 200}); // begins on a row, which mustn't be opened
    EXPECT_TRUE(list->IsScolling());
    // The short wait shows that the tap itself stopped the list; after half a second it might have
    // come to rest anyway.
    Tap(0, 200, 0.1);
    EXPECT_FALSE(list->IsScolling()) << "the list still moves after a tap";
    EXPECT_EQ(opened.size(), 1u) << "a swipe, or the tap that stopped the list, has opened a row";

    Swipe({0, -350}, {-300, 0}); // the slides
    // Leaves the slides time to settle on a page before the index is read.
    world.Run(2);
    EXPECT_EQ(slides->GetCurrentPage(), 1);

    Tap(-75, 520); // the text field
    Keyboard::Type("Shall we play?");
    Tap(180, -580); // selects the next language, and ends the typing
    EXPECT_FALSE(Keyboard::IsOpen());
    EXPECT_EQ(TextOf("gallery_lists/language/name"), "Svenska");
    Tap(319, 610); // opens a tooltip
    const std::string title = LanguageProvider::GetNamedTextImmediate("alert.friends.already_friend.title");
    EXPECT_EQ(TextOf("tooltip/texts/title"), ToUpperCase(title));
    // Calls `Touch::Tap` directly, as the fixture's `Tap` would let half a second pass before the
    // picture is taken.
    Touch::Tap(-75, 520); // the text field; any touch closes the tooltip
    world.Step();
    Screen::Save("lists_used");
    world.Run(0.5);
    EXPECT_FALSE(Scenes::Find("tooltip")->IsActive());

    Screen::SetSize({600, 1334}); // a narrow phone
    world.Step();
    Screen::Save("lists_narrow");
}

// Whatever two fingers and the game do at the same time, the lists must stop between their ends, and scroll again.
TEST_F(ListGalleryTest, RandomTouchesAndCallsLeaveNoListStuck)
{
    const Transform& pages = slides->GetObject().Find("pages")->GetTransform();
    const Transform& content = list->GetObject().Find("content")->GetTransform();
    const auto randomPosition = [] { return Vector2(Random::Range(-370.0f, 370.0f), Random::Range(-650.0f, 650.0f)); };
    // The seed fixes the random sequence, and the messages name it. The scene isn't loaded again
    // between seeds, so a failure at seed 3 can also depend on what seeds 1 and 2 left behind.
    for (int32_t seed = 1; seed <= 5; ++seed) {
        Random::Seed(seed);
        for (int i = 0; i < 300; ++i) {
            const int finger = Random::Range(0, 2); // 0 or 1
            // The upper limit is excluded, so this gives 0 to 11. The values 9 to 11 all go to
            // `default`, which makes a quarter of the actions finger moves.
            switch (Random::Range(0, 12)) {
            case 0:
                list->GetObject().SetActive(!list->GetObject().IsActive());
                break;
            case 1:
                slides->SetEnabled(!slides->IsEnabled());
                break;
            case 2:
                list->ScrollToY(Random::Range(0.0f, 900.0f));
                break;
            case 3:
                list->StopScrolling();
                break;
            case 4:
                // Gives 0 to 4 pages, so the slides can also become empty while a finger is
                // dragging them.
                slides->SetPageCount(Random::Range(0, 5));
                break;
            case 5:
                Touch::Release(finger);
                break;
            case 6:
                Keyboard::Type("tap");
                Keyboard::Press(EditKey::Left);
                break;
            case 7:
                Touch::Press(randomPosition().x, randomPosition().y, finger);
                break;
            case 8:
                Touch::TurnWheel(Random::Range(-5.0f, 5.0f));
                break;
            default:
                Touch::Move(randomPosition().x, randomPosition().y, finger);
            }
            // With 0 frames the next action falls into the same frame as this one.
            for (int frames = Random::Range(0, 10); frames > 0; --frames)
                world.Step();
        }
        // Undoes whatever the random actions left: fingers still down, a hidden list, disabled
        // slides or no pages. Only then can the lists be expected to come to rest within four
        // seconds.
        Touch::Release(0);
        Touch::Release(1);
        list->GetObject().SetActive(true);
        slides->SetEnabled(true);
        slides->SetPageCount(4);
        world.Run(4);
        EXPECT_FALSE(list->IsScolling()) << seed;
        EXPECT_GE(content.GetLocalPosition().y, 0) << seed;
        // The content moves up as the list scrolls down, from 0 at the top to the length that
        // doesn't fit into the visible area.
        EXPECT_LE(content.GetLocalPosition().y, list->GetContentLength() - list->GetVisibleAreaLength()) << seed;
        constexpr float PageDistance = 690;
        // The slides must stop exactly on a page: page 2, for example, is at x = -1380.
        EXPECT_EQ(pages.GetLocalPosition().x, -PageDistance * static_cast<float>(slides->GetCurrentPage())) << seed;

        list->SetScrollYPosition(300);
        Swipe({0, 0}, {0, 100});
        // From 300, a swipe of 100 should bring the content to about 400; the limit allows for 10
        // units less.
        EXPECT_GT(content.GetLocalPosition().y, 390) << "the list doesn't follow the finger: " << seed;
        // Lets the movement from this swipe end before the next seed begins.
        world.Run(3);
    }
}
