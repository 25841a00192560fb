#include "connector/QueueExecutor.h"
#include "helpcentre/Future.h"
#include "helpcentre/HelpCenterWrapper.h"
#include "helpcentre/NavigationController.h"
#include "helpcentre/StringExtension.h"
#include "helpcentre/TermsWrapper.h"
#include "helpcentre/ZelCenter.h"
#include "helpcentre/ZelCenterSettings.h"
#include "peers/backend/BackendExecutor.h"
#include "platform/drawing/Screen.h"
#include "platform/drawing/SlicedSprite.h"
#include "platform/objects/Time.h"
#include "services/Methods.h"
#include "tests/support/MenuOfTest.h"
#include "ui/input/TextInputTW.h"
#include "ui/texts/LanguageSelection.h"

#include <filesystem>

using namespace ZelCenterTool;

namespace {

const std::string HelpPanel = "game_system/help_centre/container/help/",
                  PrivacyPanel = "game_system/help_centre/container/privacy/";

// Connects to a backend whose help desk may be slow, broken or gone.
struct HelpDeskOfTest : BackendExecutor {
    using BackendExecutor::BackendExecutor;
    void Send(HttpRequest request, HttpClient::Done done) override
    {
        asked.push_back(request.url);
        if (!answer) return BackendExecutor::Send(std::move(request), std::move(done));
        waiting = std::move(done);
        if (!isSlow) waiting(*answer);
    }
    std::vector<std::string> asked;
    std::optional<HttpReply> answer; // in place of the real one
    bool isSlow = false;
    HttpClient::Done waiting;
};

// What other pages may be made of.
class PageOfTest : public ZelCenterTool::ViewController {
public:
    void Fill()
    {
        AddElement<LogoElement>();
        AddElement<SpaceElement>();
        AddElement<TitleElement>("About");
        AddElement<CategoryButtonElement>("The makers").SetIcon("icon_house");
        PlaceElements();
    }
    PUBLISH(PageOfTest, ZelCenterTool::ViewController)
};
REGISTER_COMPONENT(PageOfTest)

class HelpCentreTest : public testing::Test {
protected:
    explicit HelpCentreTest()
    {
        Methods::QueueExecutor()->Executor = desk;
        Scenes::FindComponent<ZelCenter>()->OnInteraction.Add(&listener, [this](const ZelCenterEventArgs& event) {
            events.push_back(event.Element + " " + event.Value);
        });
    }
    void Speak(::Language language)
    {
        LanguageSelection::SetAppLanguage(language);
        LanguageSelection::SetLocaliseFileFromLanguage();
    }
    void OpenSettings()
    {
        NavigationManager::Instance()->Push(*MenuOfTest::Find("settings_view").GetComponent<::ViewController>());
        menu.world.Run(1);
    }
    // Of the page in front.
    SceneObject& Row(size_t row)
    {
        return ZelCenter::HelpCenter()->Navigation().CurrentView()->GetObject().GetChild(row);
    }
    void TapRow(size_t row, double seconds = 0.3)
    {
        const Vector3 place = Row(row).GetTransform().GetPosition();
        Touch::Tap(place.x, place.y - 42);
        menu.world.Run(seconds);
    }
    std::string RowText(size_t row) { return Row(row).Find("text")->GetComponent<TextMesh>()->GetText(); }

    MenuOfTest menu;
    const std::shared_ptr<HelpDeskOfTest> desk = std::make_shared<HelpDeskOfTest>(LocalPeers::Current().GetBackend());
    Object listener;
    std::vector<std::string> events;
};

} // namespace

TEST_F(HelpCentreTest, HasTheBackKeyForItselfOverANewScene)
{
    ZelCenter::HelpCenter()->Open();
    menu.OpenQuietMenus();
    Touch::PressBack();
    menu.world.Run(0.1);
    EXPECT_FALSE(ZelCenter::IsOpen());
    EXPECT_FALSE(menu.world.WantsToQuit());
}

TEST_F(HelpCentreTest, ReadsFromTheTopicsToAnArticleAndBack)
{
    ZelCenterSettings::Instance().supportEmailAddress = "help@example.org";
    ZelCenterSettings::Instance().websiteAddress = "https://example.org";
    OpenSettings();
    Screen::Save("settings");
    menu.Tap("settings_view/content/rows/ways/help");
    EXPECT_TRUE(ZelCenter::IsOpen());
    EXPECT_EQ(RowText(1), "Playing");
    EXPECT_FALSE(MenuOfTest::Find(HelpPanel + "head/back").IsActive());
    Screen::Save("help_topics");
    TapRow(2);
    Screen::Save("help_sections");
    TapRow(1);
    EXPECT_EQ(RowText(2), "How do I get new cards?");
    const float next = Row(3).GetTransform().GetPosition().y;
    TapRow(2);
    EXPECT_LT(Row(3).GetTransform().GetPosition().y, next - 100);
    Screen::Save("help_article");

    menu.Tap(HelpPanel + "foot/mail");
    const std::string letter = RecordingDevice::Current().openedAddresses.back();
    EXPECT_TRUE(
        letter.starts_with("mailto:help@example.org?subject=Help%20with%20Tarnwick&body=G%3atarnwick%0a%20U%3a"));

    const size_t asked = desk->asked.size();
    Touch::PressBack();
    menu.world.Run(0.3);
    menu.Tap(HelpPanel + "head/back");
    EXPECT_EQ(RowText(1), "Playing");
    EXPECT_EQ(desk->asked.size(), asked) << "known by now";
    Touch::PressBack();
    menu.world.Run(0.3);
    EXPECT_FALSE(ZelCenter::IsOpen());
    EXPECT_EQ(MenuOfTest::View(), "settings_view") << "the back key was the help centre's";
    EXPECT_EQ(events, (std::vector<std::string>{"main open", "view_help_center open", "view_cards_and_coins open",
                                                "view_cards_and_packs open", "article_how_do_i_get_new_cards? open",
                                                "contact open", "view_cards_and_coins open", "view_help_center open",
                                                "main close"}));
}

TEST_F(HelpCentreTest, HasAFootForEachWayToItsMakers)
{
    ZelCenterSettings& settings = ZelCenterSettings::Instance();
    settings.websiteAddress = "https://example.org";
    OpenSettings();
    menu.Tap("settings_view/content/rows/ways/help");
    EXPECT_FALSE(MenuOfTest::Find(HelpPanel + "foot/mail").IsActive());
    Screen::Save("help_without_letters");
    menu.Tap(HelpPanel + "foot/social/site");
    EXPECT_EQ(RecordingDevice::Current().openedAddresses.back(), "https://example.org");
    menu.Tap(HelpPanel + "head/done");
    settings.websiteAddress = "";
    menu.Tap("settings_view/content/rows/ways/help");
    EXPECT_FALSE(MenuOfTest::Find(HelpPanel + "foot").IsActive());
    menu.Tap(HelpPanel + "head/done");
    settings.supportEmailAddress = "help@example.org";
    Speak(::Language::fr);
    menu.Tap("settings_view/content/rows/ways/help");
    EXPECT_TRUE(MenuOfTest::Find(HelpPanel + "foot/mail").IsActive());
    Screen::Save("help_letters_fr");
}

TEST_F(HelpCentreTest, CoversAWindowThatHasChangedInALaterScene)
{
    menu.OpenQuietMenus();
    OpenSettings();
    menu.Tap("settings_view/content/rows/ways/help");
    Screen::SetSize({600, 1334});
    menu.world.Run(0.1);
    const Vector2 seen = Camera::ForLayer("_MainPopup")->GetExtents().Size();
    const Vector2 ground = MenuOfTest::Find(HelpPanel + "ground").GetComponent<SlicedSprite>()->GetDimensions();
    EXPECT_GE(ground.x, seen.x);
    EXPECT_GE(ground.y, seen.y);
}

TEST_F(HelpCentreTest, TakesItsColoursFromTheTheme)
{
    ZelCenterSettings::Instance().supportEmailAddress = "help@example.org";
    ZelCenterTheme& theme = ZelCenterSettings::Instance().theme;
    const Color black = Color::Hex(0), gold = Color::Hex(0xFFCB52);
    theme.TitleForegroundColor = theme.CategoryForegroundColor = theme.NavbarForegroundColor = black;
    theme.GenericButtonForegroundColor = theme.LogoForegroundColor = black;
    theme.TitleBackgroundColor = theme.CategoryBackgroundColor = theme.NavbarBackgroundColor = gold;
    theme.GenericButtonBackgroundColor = theme.LogoBackgroundColor = theme.PreloaderLoadingBackgroundColor = gold;
    theme.TitleFontSize = 40;
    OpenSettings();
    menu.Tap("settings_view/content/rows/ways/help");
    EXPECT_EQ(Row(0).Find("text")->GetComponent<TextMesh>()->GetSize(), 40);

    ZelCenter::HelpCenter()->Navigation().Push<PageOfTest>({.Name = "About"}).Fill();
    menu.world.Run(0.3);
    Screen::Save("help_theme");
    EXPECT_EQ(Row(0).GetTransform().GetPosition().y - Row(2).GetTransform().GetPosition().y, 166 + 24 + 2 * 12);
    const auto expect = [](Color color, const SceneObject& element, std::initializer_list<const char*> parts) {
        for (const char* part : parts)
            EXPECT_EQ(element.Find(part)->GetComponent<Renderer>()->GetColor(), color) << element.GetName() << part;
    };
    expect(black, Row(0), {"image/T/face", "image/K/face/letter"});
    expect(gold, Row(0), {"ground"});
    expect(black, Row(2), {"text"});
    expect(gold, Row(2), {"ground"});
    expect(black, Row(3), {"text", "icon", "chevron"});
    expect(gold, Row(3), {"up", "down"});
    expect(black, MenuOfTest::Find(HelpPanel + "head"), {"title", "back/label", "done/label"});
    expect(gold, MenuOfTest::Find(HelpPanel + "head"), {"ground", "back/up", "done/down"});
    expect(black, MenuOfTest::Find(HelpPanel + "foot"), {"title", "mail/label", "mail/sign"});
    expect(gold, MenuOfTest::Find(HelpPanel + "foot/mail"), {"up", "down"});
    expect(gold, MenuOfTest::Find(HelpPanel + "preloader"), {"ground"});
}

TEST_F(HelpCentreTest, SpeaksTheLanguageOfTheGame)
{
    OpenSettings();
    Speak(::Language::de);
    menu.Tap("settings_view/content/rows/ways/help");
    EXPECT_EQ(RowText(1), "Spielen");
    TapRow(2);
    TapRow(1);
    TapRow(2);
    Screen::Save("help_article_de");
    Screen::SetSize({600, 1334});
    menu.world.Run(0.1);
    Screen::Save("help_article_narrow");
    Screen::SetSize({750, 1334});
    menu.world.Run(0.1);
    EXPECT_EQ(desk->asked.front(), "http://localhost/api/v2/help_center/de/categories.json");
    menu.Tap(HelpPanel + "head/done");
    menu.Tap("settings_view/content/rows/ways/privacy");
    menu.Tap(PrivacyPanel + "top/see_row");
    Screen::Save("privacy_de");
    menu.Tap(PrivacyPanel + "top/see/close");
    menu.Tap(PrivacyPanel + "top/remove_row");
    Screen::Save("privacy_delete_de");
    menu.Tap(PrivacyPanel + "top/remove/delete");
    Screen::Save("privacy_sure_de");
    Touch::PressBack();
    menu.world.Run(0.1);
    menu.Tap(PrivacyPanel + "head/done");
    Speak(::Language::en);
    menu.Tap("settings_view/content/rows/ways/help");
    EXPECT_EQ(RowText(1), "Playing");
}

TEST_F(HelpCentreTest, BearsWithASlowABrokenAndAnAbsentHelpDesk)
{
    OpenSettings();
    desk->answer = HttpReply{.error = "no route"};
    menu.Tap("settings_view/content/rows/ways/help");
    EXPECT_TRUE(MenuOfTest::Text(HelpPanel + "preloader/text").starts_with("The help desk doesn't answer."));
    Screen::Save("help_absent");
    for (const char* body : {"<html>", "{}", R"({"categories": 3})"}) {
        menu.Tap(HelpPanel + "head/done");
        desk->answer = HttpReply{.status = 200, .body = body};
        menu.Tap("settings_view/content/rows/ways/help");
        EXPECT_TRUE(MenuOfTest::Text(HelpPanel + "preloader/text").starts_with("The help desk doesn't answer."))
            << body;
    }
    menu.Tap(HelpPanel + "head/done");
    desk->answer.reset();
    menu.Tap("settings_view/content/rows/ways/help");
    EXPECT_EQ(RowText(1), "Playing") << "nothing broken is remembered";

    desk->answer = HttpReply{.status = 200, .body = R"({"sections": [{"id": 101, "name": "Too late"}]})"};
    desk->isSlow = true;
    TapRow(1);
    Screen::Save("help_slow");
    EXPECT_TRUE(MenuOfTest::Find(HelpPanel + "preloader").IsActive());
    EXPECT_EQ(MenuOfTest::Text(HelpPanel + "preloader/text"), "Looking up: Playing");
    ZelCenter::HelpCenter()->Navigation().ShowPreloader(PreloaderState::Loading, "");
    EXPECT_EQ(MenuOfTest::Text(HelpPanel + "preloader/text"), "Looking it up…");
    menu.Tap(HelpPanel + "head/back");
    desk->waiting(*desk->answer);
    menu.world.Run(0.3);
    EXPECT_EQ(RowText(1), "Playing") << "the answer was for a page that has been left";
}

TEST_F(HelpCentreTest, BeginsWithTheSectionsOfAnOnlyTopic)
{
    OpenSettings();
    desk->answer = HttpReply{.status = 200, .body = R"({"categories": [{"id": 2, "name": "All about cards"}]})"};
    desk->isSlow = true;
    menu.Tap("settings_view/content/rows/ways/help");
    const HttpReply only = *std::exchange(desk->answer, {});
    desk->waiting(only);
    menu.world.Run(0.3);
    for (int time = 0; time < 2; ++time) {
        EXPECT_EQ(RowText(0), "ALL ABOUT CARDS");
        EXPECT_EQ(RowText(1), "Cards and packs");
        EXPECT_FALSE(MenuOfTest::Find(HelpPanel + "head/back").IsActive());
        TapRow(1);
        EXPECT_EQ(RowText(2), "How do I get new cards?");
        menu.Tap(HelpPanel + "head/back");
        Touch::PressBack();
        menu.world.Run(0.3);
        EXPECT_FALSE(ZelCenter::IsOpen());
        menu.Tap("settings_view/content/rows/ways/help");
    }
}

TEST_F(HelpCentreTest, OffersACopyOfTheData)
{
    const std::string sheet = PrivacyPanel + "top/see/";
    OpenSettings();
    menu.Tap("settings_view/content/rows/ways/privacy");
    Screen::Save("privacy");
    menu.Tap(PrivacyPanel + "top/see_row");
    menu.Type(sheet + "email", "rowan@");
    menu.Tap(sheet + "send");
    EXPECT_EQ(MenuOfTest::Text(sheet + "status"), "This isn't an e-mail address.");
    Screen::Save("privacy_wrong_address");
    menu.Type(sheet + "email", "example.org");
    EXPECT_EQ(MenuOfTest::Text(sheet + "status"), "Press OK and we start.");
    Screen::Save("privacy_address");
    RecordingDevice::Current().networkReachable = false;
    menu.Tap(sheet + "send");
    EXPECT_EQ(MenuOfTest::Text(sheet + "progress/text"), "We're collecting your data");
    Screen::Save("privacy_pending");
    RecordingDevice::Current().networkReachable = true;
    menu.world.Run(1);
    const int64_t player = UserMethods::Player()->userId;
    const auto status = LocalPeers::Current().GetBackend()->GetPrivacy().GetStatus(player, Time::UtcNow());
    EXPECT_EQ(MenuOfTest::Text(sheet + "progress/text"), "Password: " + *status.dataRequestStatus->password);
    Screen::Save("privacy_ready");
    const std::filesystem::path outbox = World::Current().DataFolder() / "outbox";
    EXPECT_TRUE(std::filesystem::exists(outbox / (std::to_string(player) + ".eml")));
    EXPECT_TRUE(MenuOfTest::Text(sheet + "description").ends_with(outbox.string())) << "no server sends it";

    menu.Tap(sheet + "close");
    RecordingDevice::Current().networkReachable = false;
    ++Methods::QueueExecutor()->UserId;
    menu.Tap(PrivacyPanel + "top/see_row");
    EXPECT_EQ(MenuOfTest::Find(sheet + "email").GetComponent<TextInputTW>()->GetText(), "")
        << "the next player on this device sees no address of the last one";
}

TEST_F(HelpCentreTest, ForgetsThePlayerAfterAWeekAndNotBefore)
{
    const std::string sheet = PrivacyPanel + "top/remove/", sure = PrivacyPanel + "top/sure/";
    const auto isPending = [&] { return MenuOfTest::Find(sheet + "keep").IsActive(); };
    OpenSettings();
    menu.Tap("settings_view/content/rows/ways/privacy");
    menu.Tap(PrivacyPanel + "top/remove_row");
    Screen::Save("privacy_delete");
    menu.Tap(sheet + "delete");
    Screen::Save("privacy_sure");
    menu.Tap(sure + "keep");
    EXPECT_FALSE(isPending());
    menu.Tap(sheet + "delete");
    menu.Tap(sure + "confirm", 1);
    EXPECT_TRUE(isPending());
    Screen::Save("privacy_deleted_soon");

    RecordingDevice::Current().networkReachable = false;
    menu.Tap(sheet + "keep", 0.1);
    RecordingDevice::Current().networkReachable = true;
    menu.world.Run(5);
    EXPECT_FALSE(isPending()) << "taken back, as soon as there was a way";
    menu.Tap(sheet + "delete");
    menu.Tap(sure + "confirm", 1);

    const int64_t player = UserMethods::Player()->userId;
    Time::SetUtcNow(Time::UtcNow() + Privacy::Week);
    Scenes::Load("Splash");
    ASSERT_TRUE(menu.world.RunUntil([] { return ZelCenter::TermsOfService()->GetObject().IsActive(); }, 60))
        << "whoever comes now is new here";
    menu.world.Run(0.5);
    Touch::Tap(0, 0);
    Touch::Tap(0, -240);
    ASSERT_TRUE(menu.world.RunUntil([] { return Scenes::GetCurrent() == "Main"; }, 60));
    menu.world.Run(3);
    EXPECT_NE(UserMethods::Player()->userId, player);
    EXPECT_EQ(UserMethods::Player()->GetExperience(), 0);
    EXPECT_EQ(LocalPeers::Current().GetBackend()->GetPlayers().ReadPublic(player), nullptr);
}

TEST(Terms, CanBeReadBeforeTheyAreAccepted)
{
    World world;
    Scenes::Load("Splash");
    world.Run(1.5);
    Touch::Tap(0, -115);
    world.Run(0.5);
    const std::string address = RecordingDevice::Current().openedAddresses.at(0);
    ASSERT_EQ(address, "http://localhost/terms/en-us");
    EXPECT_EQ(LocalPeers::Current().GetBackend()->Get(address.substr(address.find("/terms")), "").status, 200);
    EXPECT_TRUE(ZelCenter::IsOpen());
}

TEST(HelpCentreTexts, BecomeWhatTheirReadersTake)
{
    using namespace StringExtension;
    const std::pair<const char*, const char*> articles[] = {
        {"<p class='x'>Hi</p>", "Hi\r\n"},
        {"<ol><li>One</li><li>Two</li></ol>", "• One• Two"},
        {"<strong>Note</strong>", "^CFFCB52FFNote^CFFFFFFFF"},
        {"<a href='u'>link</a>", "<a>link</a>"},
        {"a&nbsp;b &amp;gt; c", "ab > c"},
        {"end <p", "end <p"},
    };
    for (const auto& [html, text] : articles)
        EXPECT_EQ(ConvertHtmlTags(html), text);
    EXPECT_EQ(Escape("a b+c@ä-_.~"), "a%20b%2bc%40%c3%a4-_.~");
    for (const char* address : {"a.b+c@example.org", "x@a.b-c.de"})
        EXPECT_TRUE(IsValidEmail(address)) << address;
    for (const char* address : {"", "@a.de", "a@de", "a@b@c.de", "a@b.d", "a@.de", "a b@c.de", "a@b..de", "a@b.de\n"})
        EXPECT_FALSE(IsValidEmail(address)) << address;
    EXPECT_TRUE(IsValidUri("https://example.org"));
    for (const char* address : {"", "example.org", "https://", "mailto:a@b.de", "javascript://x"})
        EXPECT_FALSE(IsValidUri(address)) << address;
}

TEST(Futures, TellEachListenerOnce)
{
    World world;
    Object listener;
    std::string heard;
    const auto say = [&](std::string word) { return [&heard, word](const auto&) { heard += word + " "; }; };

    const auto works = std::make_shared<Future<int>>();
    works->OnSuccess(&listener, say("done")).OnError(&listener, say("failed")).OnComplete(&listener, say("over"));
    works->Process([] { return 7; });
    EXPECT_THROW(works->Process([] { return 8; }), std::logic_error);
    EXPECT_THROW(works->Value(), std::logic_error);
    ASSERT_TRUE(world.RunUntil([&] { return works->State() == FutureState::Success; }, 5));
    EXPECT_EQ(works->Value(), 7);
    works->OnComplete(&listener, say("late")).OnError(&listener, say("never"));
    EXPECT_EQ(std::exchange(heard, ""), "done over late ");

    const auto fails = std::make_shared<Future<int>>();
    {
        Object gone;
        fails->OnComplete(&gone, say("gone"));
    }
    fails->OnComplete(&listener, say("over")).Process([]() -> int { throw std::runtime_error("no"); });
    ASSERT_TRUE(world.RunUntil([&] { return fails->State() == FutureState::Error; }, 5));
    EXPECT_EQ(fails->Error(), "no");
    EXPECT_EQ(heard, "over ");
}
