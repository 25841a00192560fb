/*
 * Plays the help centre, the privacy pages and the terms as a player would, by taps and the back
 * key, then compares the texts, colours, requests and reported events with what is expected. Most
 * tests share a fixture that puts its own connection under the request queue, so that a test can
 * let the local backend answer, supply an answer or hold one back. Taps show their effect as the
 * simulated world runs, which is why times follow them. The last tests call the text functions and
 * futures directly.
 */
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

// Both end with a slash, so a test appends the path of a part, as in `HelpPanel + "foot/mail"`.
const std::string HelpPanel = "game_system/help_centre/container/help/",
                  PrivacyPanel = "game_system/help_centre/container/privacy/";

// The connection to the help desk. A test can replace its answers, and delay them.
struct HelpDeskOfTest : BackendExecutor {
    using BackendExecutor::BackendExecutor;
    // Passes the request on to the real connection while `answer` is empty. Otherwise it keeps the
    // callback and, unless `isSlow` is set, calls it at once with a copy of `answer`.
    void Send(HttpRequest request, HttpClient::Done done) override
    {
        // Noted before the branch, so real and replaced requests both count, and before `request`
        // is moved from, which would leave its address unspecified.
        requests.push_back(request.url);
        if (!answer) return BackendExecutor::Send(std::move(request), std::move(done));
        // There is room for one callback: a second replaced request overwrites the first, whose
        // answer can then no longer be delivered from here.
        reply = std::move(done);
        if (!isSlow) reply(*answer);
    }
    std::vector<std::string> requests; // their addresses
    std::optional<HttpReply> answer;   // replaces the real one
    // Has no effect while `answer` is empty, as the request then never reaches this check.
    bool isSlow = false;               // the test has to call `reply` for `answer` to arrive
    HttpClient::Done reply;
};

// A page that also has elements which no page of the game uses today.
class PageOfTest : public ZelCenterTool::ViewController {
public:
    // The order fixes the row numbers that the theme test uses: 0 is the logo, 1 the space, 2 the
    // title and 3 the button. The elements are added first and placed together at the end.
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
        // From here on the queue sends through `desk`, which still gives the real answers until a
        // test sets `answer`.
        Methods::QueueExecutor()->Executor = desk;
        // Each event becomes one string, such as "main open", so a test can compare a whole visit
        // with a list. The callback uses the fixture and is tied to `listener`, a member that is
        // destroyed before `menu`.
        Scenes::FindComponent<ZelCenter>()->OnInteraction.Add(&listener, [this](const ZelCenterEventArgs& event) {
            events.push_back(event.Element + " " + event.Value);
        });
    }
    // Choosing the language and loading its texts are separate steps. Both are needed before the
    // game shows the new language.
    void SetLanguage(::Language language)
    {
        LanguageSelection::SetAppLanguage(language);
        LanguageSelection::SetLocaliseFileFromLanguage();
    }
    // Pushes the view directly instead of tapping a way to it, then waits a second so that the
    // taps that follow find it in place.
    void OpenSettings()
    {
        NavigationManager::Instance()->Push(*MenuOfTest::Find("settings_view").GetComponent<::ViewController>());
        menu.world.Run(1);
    }
    // Returns a row of the page in front.
    SceneObject& Row(size_t row)
    {
        // Looks the page up at each call. A reference kept from before a change of page would
        // still belong to the old page.
        return ZelCenter::HelpCenter()->Navigation().CurrentView()->GetObject().GetChild(row);
    }
    void TapRow(size_t row, double seconds = 0.3)
    {
        // y grows upwards, so the middle of a row lies 42 below its origin: a row at y = 100 is
        // tapped at y = 58. A tap at the origin itself would hit the border to the row above.
        constexpr float HalfHeight = 42; // of a row, whose origin is at its upper edge
        const Vector3 top = Row(row).GetTransform().GetPosition();
        Touch::Tap(top.x, top.y - HalfHeight);
        menu.world.Run(seconds);
    }
    std::string RowText(size_t row) { return Row(row).Find("text")->GetComponent<TextMesh>()->GetText(); }

    // Declared before `desk`, because members are initialised in this order and `desk` asks for
    // the current local backend, which has to wait until the menus are set up.
    MenuOfTest menu;
    const std::shared_ptr<HelpDeskOfTest> desk = std::make_shared<HelpDeskOfTest>(LocalPeers::Current().GetBackend());
    Object listener;
    std::vector<std::string> events;
};

} // namespace

TEST_F(HelpCentreTest, IsClosedByTheBackKeyAfterAChangeOfScenes)
{
    // Opened before the scenes change, so this also checks that the help centre outlives the scene
    // in which it was opened and still receives the back key.
    ZelCenter::HelpCenter()->Open();
    menu.OpenMenusWithoutPopups();
    Touch::PressBack();
    menu.world.Run(0.1);
    EXPECT_FALSE(ZelCenter::IsOpen());
    EXPECT_FALSE(menu.world.WantsToQuit()) << "the back key has also closed the game";
}

// The first row of each page is its title.
TEST_F(HelpCentreTest, LeadsFromTheTopicsToAnArticleAndBack)
{
    // Set before the help centre opens, since the mail button in the foot is shown only if there
    // is an address for it.
    ZelCenterSettings::Instance().supportEmailAddress = "help@example.org";
    ZelCenterSettings::Instance().websiteAddress = "https://example.org";
    OpenSettings();
    Screen::Save("settings");
    menu.Tap("settings_view/content/rows/ways/help");
    EXPECT_TRUE(ZelCenter::IsOpen());
    EXPECT_EQ(RowText(1), "Playing");
    // The list of topics is the first page, so there is nothing to go back to.
    EXPECT_FALSE(MenuOfTest::Find(HelpPanel + "head/back").IsActive());
    Screen::Save("help_topics");
    TapRow(2); // the topic "Cards and coins"
    Screen::Save("help_sections");
    TapRow(1); // the section "Cards and packs"
    EXPECT_EQ(RowText(2), "How do I get new cards?");
    // Measured before the tap. The unfolded text pushes the row below it down, and as y grows
    // upwards, its y must fall by more than 100.
    const float nextRow = Row(3).GetTransform().GetPosition().y;
    TapRow(2); // unfolds the article
    EXPECT_LT(Row(3).GetTransform().GetPosition().y, nextRow - 100) << "the article hasn't unfolded";
    Screen::Save("help_article");

    menu.Tap(HelpPanel + "foot/mail");
    const std::string email = RecordingDevice::Current().openedAddresses.back();
    // Subject and body are escaped for use in an address: "%20" is a space, "%3a" a colon and
    // "%0a" a line break. Just the beginning is compared, so the rest of the body may vary.
    EXPECT_TRUE(email.starts_with("mailto:help@example.org?subject=Help%20with%20Tarnwick&body=G%3atarnwick%0a%20U%3a"))
        << email;

    // Counted after all pages of the path have been loaded. The way back, once by key and once by
    // button, must then leave the number as it is.
    const size_t requests = desk->requests.size();
    Touch::PressBack();
    menu.world.Run(0.3);
    menu.Tap(HelpPanel + "head/back");
    EXPECT_EQ(RowText(1), "Playing");
    EXPECT_EQ(desk->requests.size(), requests) << "pages that were shown before have been requested again";
    // On the first page the back key closes the help centre, and must stop there instead of
    // reaching the settings below.
    Touch::PressBack();
    menu.world.Run(0.3);
    EXPECT_FALSE(ZelCenter::IsOpen());
    EXPECT_EQ(MenuOfTest::View(), "settings_view") << "the back key has also closed the settings";
    // The names come from the titles, in lower case and with underscores: "Cards and coins" gives
    // "view_cards_and_coins". Unfolding an article and writing a mail are reported too, and going
    // back reports the page that is returned to as opened again.
    EXPECT_EQ(events, (std::vector<std::string>{"main open", "view_help_center open", "view_cards_and_coins open",
                                                "view_cards_and_packs open", "article_how_do_i_get_new_cards? open",
                                                "contact open", "view_cards_and_coins open", "view_help_center open",
                                                "main close"}));
}

TEST_F(HelpCentreTest, ShowsOnlyLinksWhoseAddressIsSet)
{
    ZelCenterSettings& settings = ZelCenterSettings::Instance();
    // The e-mail address stays unset, so the foot appears for the website alone and hides its mail
    // button.
    settings.websiteAddress = "https://example.org";
    OpenSettings();
    menu.Tap("settings_view/content/rows/ways/help");
    EXPECT_FALSE(MenuOfTest::Find(HelpPanel + "foot/mail").IsActive());
    Screen::Save("help_without_email");
    menu.Tap(HelpPanel + "foot/social/site");
    EXPECT_EQ(RecordingDevice::Current().openedAddresses.back(), "https://example.org");
    menu.Tap(HelpPanel + "head/done");
    // Now neither address is set, so the foot disappears as a whole. The help centre is closed
    // while the settings change and picks them up when it opens again.
    settings.websiteAddress = "";
    menu.Tap("settings_view/content/rows/ways/help");
    EXPECT_FALSE(MenuOfTest::Find(HelpPanel + "foot").IsActive());
    menu.Tap(HelpPanel + "head/done");
    settings.supportEmailAddress = "help@example.org";
    SetLanguage(::Language::fr);
    menu.Tap("settings_view/content/rows/ways/help");
    EXPECT_TRUE(MenuOfTest::Find(HelpPanel + "foot/mail").IsActive());
    Screen::Save("help_email_fr");
}

TEST_F(HelpCentreTest, CoversTheWholeWindowAfterChangesOfSceneAndSize)
{
    menu.OpenMenusWithoutPopups();
    OpenSettings();
    menu.Tap("settings_view/content/rows/ways/help");
    // Resized while the help centre is open, so its background has to follow. The short run gives
    // the layout time for that before the sizes are read.
    Screen::SetSize({600, 1334});
    menu.world.Run(0.1);
    const Vector2 visible = Camera::ForLayer("_MainPopup")->GetExtents().Size();
    const Vector2 background = MenuOfTest::Find(HelpPanel + "ground").GetComponent<SlicedSprite>()->GetDimensions();
    // The background may be larger than what the camera sees but not smaller, or the menus would
    // show at the edges.
    EXPECT_GE(background.x, visible.x);
    EXPECT_GE(background.y, visible.y);
}

TEST_F(HelpCentreTest, TakesItsColoursFromTheTheme)
{
    ZelCenterSettings::Instance().supportEmailAddress = "help@example.org";
    // A reference, so the assignments below change the shared settings that the help centre reads.
    // They have to come before it opens.
    ZelCenterTheme& theme = ZelCenterSettings::Instance().theme;
    // One colour for all foregrounds and another for all backgrounds, so a part that takes its
    // colour from the wrong half of the theme is noticed.
    const Color black = Color::Hex(0), gold = Color::Hex(0xFFCB52);
    theme.TitleForegroundColor = theme.CategoryForegroundColor = theme.NavbarForegroundColor = black;
    theme.GenericButtonForegroundColor = theme.LogoForegroundColor = black;
    theme.TitleBackgroundColor = theme.CategoryBackgroundColor = theme.NavbarBackgroundColor = gold;
    theme.GenericButtonBackgroundColor = theme.LogoBackgroundColor = theme.PreloaderLoadingBackgroundColor = gold;
    constexpr float TitleSize = 40;
    theme.TitleFontSize = TitleSize;
    OpenSettings();
    menu.Tap("settings_view/content/rows/ways/help");
    EXPECT_EQ(Row(0).Find("text")->GetComponent<TextMesh>()->GetSize(), TitleSize);

    // Puts the page with the otherwise unused elements in front, so from here on `Row` refers to
    // its rows and no longer to the topics.
    ZelCenter::HelpCenter()->Navigation().Push<PageOfTest>({.Name = "About"}).Fill();
    menu.world.Run(0.3);
    Screen::Save("help_theme");
    // From the origin of the logo to that of the title lie the logo, a gap, the space and another
    // gap: 166 + 12 + 24 + 12 = 214.
    constexpr float LogoHeight = 166, SpaceHeight = 24, Gap = 12;
    EXPECT_EQ(Row(0).GetTransform().GetPosition().y - Row(2).GetTransform().GetPosition().y,
              LogoHeight + SpaceHeight + 2 * Gap);
    // Asks for the common `Renderer`, so one check serves texts and sprites alike. The message
    // names element and part, because a single call checks several of them.
    const auto expectColor = [](Color color, const SceneObject& element, std::initializer_list<const char*> parts) {
        for (const char* part : parts)
            EXPECT_EQ(element.Find(part)->GetComponent<Renderer>()->GetColor(), color)
                << element.GetName() << "/" << part;
    };
    expectColor(black, Row(0), {"image/T/face", "image/K/face/letter"});
    expectColor(gold, Row(0), {"ground"});
    expectColor(black, Row(2), {"text"});
    expectColor(gold, Row(2), {"ground"});
    expectColor(black, Row(3), {"text", "icon", "chevron"});
    expectColor(gold, Row(3), {"up", "down"});
    // Head, foot and preloader belong to the panel and not to the page, so they are found by their
    // paths instead of by row.
    expectColor(black, MenuOfTest::Find(HelpPanel + "head"), {"title", "back/label", "done/label"});
    expectColor(gold, MenuOfTest::Find(HelpPanel + "head"), {"ground", "back/up", "done/down"});
    expectColor(black, MenuOfTest::Find(HelpPanel + "foot"), {"title", "mail/label", "mail/sign"});
    expectColor(gold, MenuOfTest::Find(HelpPanel + "foot/mail"), {"up", "down"});
    expectColor(gold, MenuOfTest::Find(HelpPanel + "preloader"), {"ground"});
}

TEST_F(HelpCentreTest, UsesTheLanguageOfTheGame)
{
    OpenSettings();
    // Changed while the settings are already open: the help centre has to take the language that
    // holds when it opens, not the one at the start.
    SetLanguage(::Language::de);
    menu.Tap("settings_view/content/rows/ways/help");
    EXPECT_EQ(RowText(1), "Spielen");
    TapRow(2); // a topic
    TapRow(1); // a section
    TapRow(2); // an article
    Screen::Save("help_article_de");
    // The article is still unfolded here, so its text has to be laid out again for the narrower
    // window. The old width is restored before the next taps.
    Screen::SetSize({600, 1334});
    menu.world.Run(0.1);
    Screen::Save("help_article_narrow");
    Screen::SetSize({750, 1334});
    menu.world.Run(0.1);
    // The language is part of the address. `front` is the first request since the fixture was set
    // up.
    EXPECT_EQ(desk->requests.front(), "http://localhost/api/v2/help_center/de/categories.json");
    menu.Tap(HelpPanel + "head/done");
    menu.Tap("settings_view/content/rows/ways/privacy");
    menu.Tap(PrivacyPanel + "top/see_row");
    Screen::Save("privacy_de");
    menu.Tap(PrivacyPanel + "top/see/close");
    menu.Tap(PrivacyPanel + "top/remove_row");
    Screen::Save("privacy_delete_de");
    // Brings up the question whether the player is sure. As `confirm` isn't tapped, no deletion is
    // requested.
    menu.Tap(PrivacyPanel + "top/remove/delete");
    Screen::Save("privacy_sure_de");
    Touch::PressBack();
    menu.world.Run(0.1);
    menu.Tap(PrivacyPanel + "head/done");
    SetLanguage(::Language::en);
    menu.Tap("settings_view/content/rows/ways/help");
    // German pages were loaded before, so this fails if stored pages are used without regard to
    // their language.
    EXPECT_EQ(RowText(1), "Playing");
}

TEST_F(HelpCentreTest, ShowsThatTheHelpDeskIsSlowOrBrokenOrAbsent)
{
    OpenSettings();
    // Set before the tap, because opening the help centre sends the request. An `error` without a
    // status stands for a connection that fails.
    desk->answer = HttpReply{.error = "no route"};
    menu.Tap("settings_view/content/rows/ways/help");
    EXPECT_TRUE(MenuOfTest::Text(HelpPanel + "preloader/text").starts_with("The help desk doesn't answer."));
    Screen::Save("help_absent");
    // Three successful answers that are of no use: one isn't JSON, one lacks the categories, and
    // in one they are a number instead of a list. Each must lead to the same message as a failed
    // connection.
    for (const char* body : {"<html>", "{}", R"({"categories": 3})"}) {
        menu.Tap(HelpPanel + "head/done");
        desk->answer = HttpReply{.status = 200, .body = body};
        menu.Tap("settings_view/content/rows/ways/help");
        EXPECT_TRUE(MenuOfTest::Text(HelpPanel + "preloader/text").starts_with("The help desk doesn't answer."))
            << "after the answer " << body;
    }
    menu.Tap(HelpPanel + "head/done");
    desk->answer.reset();
    menu.Tap("settings_view/content/rows/ways/help");
    EXPECT_EQ(RowText(1), "Playing") << "a broken answer is still used";

    // Sections for the topic that is tapped next. Their name must never appear, since the page is
    // left before they arrive.
    desk->answer = HttpReply{.status = 200, .body = R"({"sections": [{"id": 101, "name": "Too late"}]})"};
    desk->isSlow = true;
    TapRow(1);
    Screen::Save("help_slow");
    EXPECT_TRUE(MenuOfTest::Find(HelpPanel + "preloader").IsActive());
    EXPECT_EQ(MenuOfTest::Text(HelpPanel + "preloader/text"), "Looking up: Playing");
    constexpr const char* NoPageName = "";
    // Called directly with an empty name, for which the text must be a general one instead of
    // "Looking up:" with nothing after it.
    ZelCenter::HelpCenter()->Navigation().ShowPreloader(PreloaderState::Loading, NoPageName);
    EXPECT_EQ(MenuOfTest::Text(HelpPanel + "preloader/text"), "Looking it up…");
    // The order matters: the page is left first, and the answer comes when the topics are in front
    // again. It must not replace their rows.
    menu.Tap(HelpPanel + "head/back");
    desk->reply(*desk->answer);
    menu.world.Run(0.3);
    EXPECT_EQ(RowText(1), "Playing") << "a late answer for another page has changed the page in front";
}

TEST_F(HelpCentreTest, BeginsWithTheSectionsIfThereIsOnlyOneTopic)
{
    OpenSettings();
    // The name is made up, but the id must be one that the real help desk knows, since the
    // sections for it are requested there afterwards.
    desk->answer = HttpReply{.status = 200, .body = R"({"categories": [{"id": 2, "name": "All about cards"}]})"};
    // Holds the answer back until the test has withdrawn it. If it came at once, the request for
    // the sections could get the list of topics as its answer, too.
    desk->isSlow = true;
    menu.Tap("settings_view/content/rows/ways/help");
    const HttpReply onlyOneTopic = *std::exchange(desk->answer, {}); // all later answers are the real ones
    desk->reply(onlyOneTopic);
    menu.world.Run(0.3);
    for (int time = 0; time < 2; ++time) { // the second time with stored answers
        // The title comes from the replaced answer, in capitals, while the section below it comes
        // from the real help desk.
        EXPECT_EQ(RowText(0), "ALL ABOUT CARDS");
        EXPECT_EQ(RowText(1), "Cards and packs");
        EXPECT_FALSE(MenuOfTest::Find(HelpPanel + "head/back").IsActive());
        TapRow(1);
        EXPECT_EQ(RowText(2), "How do I get new cards?");
        menu.Tap(HelpPanel + "head/back");
        // Closes the help centre from the sections. There must be no list with a single topic in
        // between.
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
    RecordingDevice::Current().networkReachable = false; // so that the request stays pending
    menu.Tap(sheet + "send");
    EXPECT_EQ(MenuOfTest::Text(sheet + "progress/text"), "We're collecting your data");
    Screen::Save("privacy_pending");
    RecordingDevice::Current().networkReachable = true;
    // The pending request has to go out by itself now that there is a network: nothing is tapped
    // again.
    menu.world.Run(1);
    const int64_t player = UserMethods::Player()->userId;
    // Read from the backend itself, so the password on the page is compared with the one that the
    // copy really has.
    const auto status = LocalPeers::Current().GetBackend()->GetPrivacy().GetStatus(player, Time::UtcNow());
    EXPECT_EQ(MenuOfTest::Text(sheet + "progress/text"), "Password: " + *status.dataRequestStatus->password);
    Screen::Save("privacy_ready");
    const std::filesystem::path outbox = World::Current().DataFolder() / "outbox";
    // The file is named after the player's id: the player 12 would have "12.eml".
    EXPECT_TRUE(std::filesystem::exists(outbox / (std::to_string(player) + ".eml")));
    EXPECT_TRUE(MenuOfTest::Text(sheet + "description").ends_with(outbox.string()))
        << "the player isn't told where the game's own server, which sends no e-mails, has put the copy";

    menu.Tap(sheet + "close");
    RecordingDevice::Current().networkReachable = false; // so that the view shows only what it knows already
    ++Methods::QueueExecutor()->UserId;                  // another player logs in on this device
    menu.Tap(PrivacyPanel + "top/see_row");
    EXPECT_EQ(MenuOfTest::Find(sheet + "email").GetComponent<TextInputTW>()->GetText(), "")
        << "the e-mail address of the previous player is shown";
}

TEST_F(HelpCentreTest, DeletesThePlayerAWeekAfterARequestThatIsntCancelled)
{
    const std::string sheet = PrivacyPanel + "top/remove/", sure = PrivacyPanel + "top/sure/";
    // The button that cancels a deletion is active as long as one is pending. A lambda, so that
    // each check looks at the present state.
    const auto isPending = [&] { return MenuOfTest::Find(sheet + "keep").IsActive(); };
    OpenSettings();
    menu.Tap("settings_view/content/rows/ways/privacy");
    menu.Tap(PrivacyPanel + "top/remove_row");
    Screen::Save("privacy_delete");
    menu.Tap(sheet + "delete");
    Screen::Save("privacy_sure");
    // Declines the question, so no request is made. The `keep` of the other sheet, tapped further
    // down, cancels a request that exists.
    menu.Tap(sure + "keep");
    EXPECT_FALSE(isPending());
    menu.Tap(sheet + "delete");
    menu.Tap(sure + "confirm", 1);
    EXPECT_TRUE(isPending());
    Screen::Save("privacy_deleted_soon");

    // The cancellation is tapped without a network and has to be kept until there is one. The five
    // seconds leave time to send it again.
    RecordingDevice::Current().networkReachable = false;
    menu.Tap(sheet + "keep", 0.1);
    RecordingDevice::Current().networkReachable = true;
    menu.world.Run(5);
    EXPECT_FALSE(isPending()) << "the request isn't cancelled once there is a network again";
    menu.Tap(sheet + "delete");
    menu.Tap(sure + "confirm", 1);

    // Remembered now, because the game gives this device another player after the deletion.
    const int64_t player = UserMethods::Player()->userId;
    // The request was made before this moment, so a week from now is past its deadline.
    Time::SetUtcNow(Time::UtcNow() + Privacy::Week);
    Scenes::Load("Splash");
    ASSERT_TRUE(menu.world.RunUntil([] { return ZelCenter::TermsOfService()->GetObject().IsActive(); }, 60))
        << "the device isn't treated as a new player's";
    menu.world.Run(0.5);
    Touch::Tap(0, 0);    // beside the buttons: does nothing
    Touch::Tap(0, -240); // accepts the terms
    ASSERT_TRUE(menu.world.RunUntil([] { return Scenes::GetCurrent() == "Main"; }, 60));
    menu.world.Run(3);
    // A new player in the game isn't enough: the backend must no longer know the old one either.
    EXPECT_NE(UserMethods::Player()->userId, player);
    EXPECT_EQ(UserMethods::Player()->GetExperience(), 0);
    EXPECT_EQ(LocalPeers::Current().GetBackend()->GetPlayers().ReadPublic(player), nullptr);
}

TEST(Terms, CanBeReadBeforeTheyAreAccepted)
{
    World world;
    Scenes::Load("Splash");
    world.Run(1.5);
    Touch::Tap(0, -115); // the button that opens the terms
    world.Run(0.5);
    // `at` throws if no address was opened, where `[0]` would be undefined.
    const std::string address = RecordingDevice::Current().openedAddresses.at(0);
    ASSERT_EQ(address, "http://localhost/terms/en-us");
    // Cuts the host off, which leaves "/terms/en-us", and asks the backend for it. So the address
    // isn't just well formed but leads to a page.
    EXPECT_EQ(LocalPeers::Current().GetBackend()->Get(address.substr(address.find("/terms")), "").status, 200);
    EXPECT_TRUE(ZelCenter::IsOpen());
}

TEST(HelpCentreTexts, AreConvertedEscapedAndChecked)
{
    using namespace StringExtension;
    // Pairs of HTML and the text expected for it. Paragraphs end with a line break, list items get
    // a bullet but no break, links lose their attributes, and a tag that is never closed stays as
    // it is.
    const std::pair<const char*, const char*> articles[] = {
        {"<p class='x'>Hi</p>", "Hi\r\n"},
        {"<ol><li>One</li><li>Two</li></ol>", "• One• Two"},
        {"<strong>Note</strong>", "^CFFCB52FFNote^CFFFFFFFF"}, // "^C" and eight digits colour the text after them
        {"<a href='u'>link</a>", "<a>link</a>"},
        {"a&nbsp;b &amp;gt; c", "ab > c"}, // ">" was escaped twice
        {"end <p", "end <p"},
    };
    for (const auto& [html, text] : articles)
        EXPECT_EQ(ConvertHtmlTags(html), text);
    // Letters outside ASCII are escaped byte by byte in UTF-8, so "ä" becomes "%c3%a4". A space
    // becomes "%20" and not "+".
    EXPECT_EQ(Escape("a b+c@ä-_.~"), "a%20b%2bc%40%c3%a4-_.~");
    for (const char* address : {"a.b+c@example.org", "x@a.b-c.de"})
        EXPECT_TRUE(IsValidEmail(address)) << address;
    // Near misses, each with one thing wrong, such as a last part of one letter or an empty part
    // between dots. The line break at the end shows that the whole text has to match, not just its
    // beginning.
    for (const char* address : {"", "@a.de", "a@de", "a@b@c.de", "a@b.d", "a@.de", "a b@c.de", "a@b..de", "a@b.de\n"})
        EXPECT_FALSE(IsValidEmail(address)) << address;
    EXPECT_TRUE(IsValidUri("https://example.org"));
    for (const char* address : {"", "example.org", "https://", "mailto:a@b.de", "javascript://x"})
        EXPECT_FALSE(IsValidUri(address)) << address;
}

TEST(Futures, CallEachListenerOnce)
{
    World world;
    Object listener;
    std::string calls;
    // Makes a listener that adds its name to `calls`, so one string shows who was called and in
    // which order. Its parameter is generic, so it fits each kind of listener.
    const auto record = [&](std::string name) { return [&calls, name](const auto&) { calls += name + " "; }; };

    const auto success = std::make_shared<Future<int>>();
    success->OnSuccess(&listener, record("success")).OnError(&listener, record("error"));
    success->OnComplete(&listener, record("complete"));
    success->Process([] { return 7; });
    // A future can be started once, even if its first work hasn't finished.
    EXPECT_THROW(success->Process([] { return 8; }), std::logic_error);
    // The world hasn't run since the start, so there is no result yet, and asking for one throws
    // instead of returning a default.
    EXPECT_THROW(success->Value(), std::logic_error);
    ASSERT_TRUE(world.RunUntil([&] { return success->State() == FutureState::Success; }, 5));
    EXPECT_EQ(success->Value(), 7);
    // Listeners that come after the end are called at once if they fit the outcome. "late error"
    // doesn't, so it must be missing from `calls`.
    success->OnComplete(&listener, record("late")).OnError(&listener, record("late error"));
    EXPECT_EQ(std::exchange(calls, ""), "success complete late ");

    const auto failure = std::make_shared<Future<int>>();
    {
        // Ends with this block, before the work starts. Its callback must be dropped, or it would
        // run for an object that is gone.
        Object destroyedListener;
        failure->OnComplete(&destroyedListener, record("destroyed listener"));
    }
    // The return type has to be written out: the body only throws, so it would otherwise be
    // deduced as `void`.
    failure->OnComplete(&listener, record("complete")).Process([]() -> int { throw std::runtime_error("no"); });
    ASSERT_TRUE(world.RunUntil([&] { return failure->State() == FutureState::Error; }, 5));
    EXPECT_EQ(failure->Error(), "no");
    EXPECT_EQ(calls, "complete ");
}
