#include "platform/drawing/Screen.h"
#include "platform/drawing/TextMesh.h"
#include "platform/log/Log.h"
#include "platform/objects/Scenes.h"
#include "platform/objects/Template.h"
#include "platform/objects/World.h"
#include "platform/touch/ClickableItem.h"
#include "platform/touch/Keyboard.h"
#include "platform/touch/Touch.h"
#include "ui/input/TextInputTW.h"
#include "ui/layout/ScrollLayout.h"
#include "ui/scrolling/PagingScrollView.h"
#include "ui/scrolling/ScrollRectWithBounce.h"

#include <gtest/gtest.h>

namespace {

// The authored gallery of lists, filled as a screen would and played by touch.
struct ListGalleryTest : testing::Test {
    World world;
    Log::Capture log;
    Ref<ScrollRectWithBounce> list;
    Ref<PagingScrollView> slides;
    std::vector<std::string> opened;

    ListGalleryTest()
    {
        Scenes::Load("ListGallery");
        world.Run(0.2);
        EXPECT_EQ(Template::Faults(), std::vector<std::string>{});
        list = Scenes::Find("gallery_lists/list")->GetComponent<ScrollRectWithBounce>();
        slides = Scenes::Find("gallery_lists/slides")->GetComponent<PagingScrollView>();
        FillList();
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
            row.GetComponent<ClickableItem>()->OnClick.Add(&row, [this, name] {
                if (!list->HasBeenScolling()) opened.push_back(name);
            });
        }
        content.GetComponent<ScrollLayout>()->RepositionChildren();
        list->SetContentLength(list->MeasureContentLength());
    }
    void Tap(float x, float y, double wait = 0.5)
    {
        Touch::Tap(x, y);
        world.Run(wait);
    }
    void Swipe(Vector2 from, Vector2 way)
    {
        Touch::Press(from.x, from.y);
        world.Step();
        for (int i = 1; i <= 6; ++i) {
            const Vector2 place = from + way * (static_cast<float>(i) / 6);
            Touch::Move(place.x, place.y);
            world.Step();
        }
        Touch::Release();
        world.Step();
    }
    std::string TextOf(std::string_view path) { return Scenes::Find(path)->GetComponent<TextMesh>()->GetText(); }
};

} // namespace

TEST_F(ListGalleryTest, IsPlayedByTouch)
{
    Screen::Save("lists");
    Tap(0, 400);
    EXPECT_EQ(opened, std::vector<std::string>{"Astrid"});
    Swipe({0, 0}, {0, 200});
    EXPECT_TRUE(list->IsScolling());
    Tap(0, 200, 0.1);
    EXPECT_FALSE(list->IsScolling()) << "a tap stops it";
    EXPECT_EQ(opened.size(), 1u) << "and opens nothing";

    Swipe({0, -350}, {-300, 0});
    world.Run(2);
    EXPECT_EQ(slides->GetCurrentPage(), 1);

    Tap(-75, 520);
    Keyboard::Type("Shall we play?");
    Tap(180, -580); // the next language; ends the text
    EXPECT_FALSE(Keyboard::IsOpen());
    EXPECT_EQ(TextOf("gallery_lists/language/name"), "Svenska");
    Tap(319, 610);
    EXPECT_EQ(TextOf("tooltip/texts/title"), "REDAN VÄNNER");
    Touch::Tap(-75, 520);
    world.Step();
    Screen::Save("lists_used");
    world.Run(0.5);
    EXPECT_FALSE(Scenes::Find("tooltip")->IsActive());

    Screen::SetSize({600, 1334}); // a narrow phone
    world.Step();
    Screen::Save("lists_narrow");
}
