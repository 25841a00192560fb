/*
 * Provokes one failure after another in a game set to German and checks that what the player then
 * reads is among the German texts. A table built from the language file turns its texts into
 * patterns, and a player object taps and types through the running game. For each case the test
 * goes home, provokes the failure, finds the notice and looks up its texts. The cases share one
 * game and one backend, so refusals and changed states carry over to later cases.
 */
#include "connector/CommerceRequests.h"
#include "home/ComingSoon.h"
#include "menus/DailyRewardController.h"
#include "platform/files/Resources.h"
#include "platform/json/JsonValue.h"
#include "platform/text/Text.h"
#include "realtime/states/RtpRequests.h"
#include "tests/shop/ShopperOfTest.h"
#include "ui/texts/LanguageSelection.h"

#include <algorithm>
#include <functional>
#include <regex>
#include <string>
#include <vector>

namespace {

constexpr std::string_view ProgramName = "ZENITY"; // opens the dialog to choose a picture; isn't translated

// All texts of the game in one language.
class TextTable {
public:
    explicit TextTable(std::string_view file)
    {
        const auto resource = Resources::Load(file);
        const auto rooms = JsonValue::Parse(resource->Text()); // {"shop": [{"key": …, "value": …}, …], …}
        for (size_t room = 0; room < rooms->Size(); ++room)
            for (size_t text = 0; text < (*rooms)[room].Size(); ++text)
                Add(ToUpperCase((*rooms)[room][text]["value"].AsText()));
    }
    // Ignores case, since titles and buttons are shown in capitals. Each placeholder of a text may hold a number, the
    // program's name or another text of the table.
    bool Has(std::string_view text) const
    {
        // With the known text "Noch {0} Tage" the pattern is NOCH (.+) TAGE. "Noch 3 Tage" fits,
        // and its part "3" passes in turn because it has no letter from A to Z.
        const std::string shown = ToUpperCase(text);
        if (shown == ProgramName || std::ranges::none_of(shown, [](char c) { return c >= 'A' && c <= 'Z'; }))
            return true;
        // A text may fit several patterns, so the search goes on after one whose parts aren't
        // known. The recursion ends because a pattern has at least one fixed character, which
        // makes its parts shorter than the text they come from.
        return std::ranges::any_of(m_texts, [&](const std::regex& known) {
            std::smatch match;
            return std::regex_match(shown, match, known) &&
                   std::all_of(match.begin() + 1, match.end(), [this](const auto& part) { return Has(part.str()); });
        });
    }

private:
    void Add(const std::string& text)
    {
        // Braces aren't among the special characters, so that placeholders can still be found
        // after escaping.
        static const std::regex Placeholder(R"(\{[^}]*\})"), Special(R"([.^$|()\[\]*+?\\])");
        if (std::regex_replace(text, Placeholder, "").empty()) return; // would match every text
        // Escaping comes first, or the characters of (.+) would be escaped too and match only
        // themselves. "WEITER? {0}" becomes "WEITER\? (.+)".
        m_texts.emplace_back(std::regex_replace(std::regex_replace(text, Special, R"(\$&)"), Placeholder, "(.+)"));
    }

    std::vector<std::regex> m_texts;
};

struct GermanPlayer : ShopperOfTest {
    GermanPlayer()
    {
        // The second call is given no language, so the language has to be set before it.
        LanguageSelection::SetAppLanguage(Language::de);
        LanguageSelection::SetLocaliseFileFromLanguage();
        world.Run(1);
    }
    // Lets the backend refuse all requests of this type, for the rest of the test.
    template <class Request>
    static void Refuse()
    {
        // The return type is spelled out because a lambda that does nothing but throw would
        // otherwise return void.
        LocalPeers::Current().GetBackend()->Answer<Request>(
            [](const auto&, BackendCall&) -> typename Request::ResponseType { throw BackendError("not now"); });
    }
    void GoHome()
    {
        // The loop has no limit, so whatever a case opens must give way to the back key. The page
        // is chosen afterwards because a case may have left the shop or the friends open.
        while (NavigationManager::Instance()->StackSize() > 1) {
            Touch::PressBack();
            world.Run(1);
        }
        OpenPage(HomePage);
    }
    void PickPicture(const PickedPicture& picked)
    {
        // The answer of the picture dialog is laid ready before the tap on the camera asks for it.
        RecordingDevice::Current().picture = picked;
        Tap("menu/pages/home/lantern");
        Tap("profile_view/portrait/camera", 1);
    }
    void LogIn(std::string_view name, std::string_view password)
    {
        Tap("menu/pages/home/lantern");
        Tap("profile_view/login");
        Type("login_popup/username", name);
        Type("login_popup/tag", "0001");
        Type("login_popup/password", password);
        Tap("login_popup/confirm", 1);
    }
};

} // namespace

TEST(Failures, AreShownInThePlayersLanguage)
{
    GermanPlayer menu;
    struct Case {
        const char* name;
        std::function<void()> provoke;
        const char* notice = "alert"; // the object whose texts are checked
    };
    // The lambdas refer to the menu above, which therefore has to outlive this list.
    const std::vector<Case> cases{
        {"a player who has no name yet", [] {}, "menu/pages/home/plank/name"},
        {"no connection",
         [&] {
             // The connection is back before the notice is checked, so the notice has to stay. The
             // later cases need the connection as well.
             RecordingDevice::Current().networkReachable = false;
             menu.Tap("menu/pages/home/play/button", 2);
             RecordingDevice::Current().networkReachable = true;
         }},
        {"no match server",
         [&] {
             menu.Refuse<OstrelRTP::RequestMatchServer>();
             menu.Tap("menu/pages/home/play/button", 6);
         }},
        {"a reward that isn't given",
         [&] {
             menu.Refuse<OstrelConnector::RequestPurchaseAndConsumeBundleProduct>();
             auto reward = std::make_shared<CommerceProduct>();
             reward->name = "InviteFriendsReward_1";
             reward->prices = {{.currency = 1, .amount = 0}}; // free
             DailyRewardController::Instance()->Show(menu.Find("menu/pages/home/upper/challenges"));
             DailyRewardController::Instance()->ClaimInviteFriends(reward, [] {});
             menu.world.Run(2);
         }},
        {"a purchase that is refused",
         [&] {
             menu.Refuse<OstrelConnector::RequestPurchase2>();
             menu.OpenPage(GermanPlayer::ShopPage);
             menu.TapProduct("gem_pack_1");
             menu.Tap("product_info_popup/buy", 3);
         }},
        {"energy that isn't needed",
         [&] {
             // The energy stays this high for the cases below. Here the tap on the product is
             // enough to bring up the notice, without a tap on the buy button.
             UserMethods::PlayerState().currentEnergy = 1000;
             menu.OpenPage(GermanPlayer::ShopPage);
             menu.TapProduct("Refill_all_energy");
         }},
        {"a picture that isn't there",
         [&] { menu.PickPicture({.outcome = PickedPicture::Outcome::Chosen, .file = "/nowhere"}); }},
        {"a missing program to choose pictures",
         [&] { menu.PickPicture({.outcome = PickedPicture::Outcome::Failed, .missingProgram = "zenity"}); }},
        {"a feature that is yet to come", [&] { ShowComingSoon(), menu.world.Run(1); }},
        {"a code that isn't known",
         [&] {
             menu.Tap("menu/pages/home/upper/settings");
             menu.Tap("settings_view/content/rows/link");
             menu.Tap("settings_view/link/main/new");
             menu.Type("settings_view/link/enter/code", "abcdefghi");
             menu.Tap("settings_view/link/enter/confirm", 1);
         },
         "settings_view/link/enter/error"},
        {"the time for which a code is valid",
         [&] {
             menu.Tap("menu/pages/home/upper/settings");
             menu.Tap("settings_view/content/rows/link");
             // Nothing fails here: the check is that the shown time is worded in German, whatever
             // its number.
             menu.Tap("settings_view/link/main/old", 1);
         },
         "settings_view/link/give/time"},
        {"a search that finds nobody",
         [&] {
             constexpr int FriendsPage = 3;
             menu.OpenPage(FriendsPage);
             menu.Type("menu/pages/friends/list/content/search", "Nobody#1234");
             // The search is sent by the Done key, not by the typing.
             Keyboard::Press(EditKey::Done);
             menu.world.Run(1);
         },
         "menu/pages/friends/list/content/error"},
        {"a name that nobody has", [&] { menu.LogIn("Nobody", "secret"); }, "login_popup/error"},
    };
    const TextTable german("texts/de.json");
    for (const Case& failure : cases) {
        SCOPED_TRACE(failure.name);
        // This also closes the alert of the case before, so that an active one belongs to the
        // failure provoked next.
        menu.GoHome();
        failure.provoke();
        const SceneObject& notice = menu.Find(failure.notice);
        // A notice that isn't shown ends the whole test, while a foreign text below is reported
        // and the remaining cases still run.
        ASSERT_TRUE(notice.IsActive()) << "the failure isn't shown in " << menu.View();
        for (const TextMesh* text : notice.GetComponentsInChildren<TextMesh>())
            EXPECT_TRUE(german.Has(text->GetText())) << "this isn't one of the German texts: " << text->GetText();
    }
}
