#include "connector/Encryption.h"
#include "tests/app/ButtonsOfTest.h"
#include "tests/support/CopiedFiles.h"

namespace {

constexpr Page Pages[] = {Page::Shop, Page::Cards, Page::Home, Page::AfterMatch, Page::Friends, Page::Tournaments};

struct Connection {
    double delay;              // of each answer, in seconds
    bool reopensMenus = false; // before the button is tapped again
};
constexpr Connection Connections[] = {{.delay = 0.3}, {.delay = 3}, {.delay = 9, .reopensMenus = true}};

struct ImpatientPlayers : testing::TestWithParam<std::tuple<Page, Connection>> {
    ButtonsOfTest menu;
};

enum class LoginBy { Password, Code };

struct AccountChange {
    double delay; // of each answer, in seconds
    LoginBy method;
};

// Rowan plays on this device, then logs in as Anna: with double taps, and with the back key before the answer comes.
struct ChangedAccounts : testing::TestWithParam<AccountChange> {
    ChangedAccounts()
    {
        Players& players = server.GetPlayers();
        TarnwickUser user = *players.ReadFull(anna);
        user.password = OstrelConnector::Encryption::Encode("secret");
        players.Update(anna, user);
        players.WriteDocument(anna, "private_client_read_write_type",
                              WriteJson(TWUserState{.Version = 5, .Owner = anna, .GamesWon = 12}));
        constexpr int32_t Coins = 1;
        players.GetBooks().Book(anna, Coins, 70, "test", /*now=*/0);
    }
    void TapTwice(const char* button) { menu.TapTwice(MenuOfTest::Find(button).GetTransform().GetPosition()); }
    void LogInByPassword()
    {
        menu.Tap("menu/pages/home/lantern");
        menu.Tap("profile_view/login");
        for (const auto& [field, text] : {std::pair("username", "Anna"), {"tag", "1234"}, {"password", "secret"}})
            menu.Type("login_popup/" + std::string(field), text);
        TapTwice("login_popup/confirm");
        Touch::PressBack();
    }
    void LogInByCode()
    {
        const auto open = [this] {
            menu.Tap("menu/pages/home/upper/settings");
            menu.Tap("settings_view/content/rows/link");
            menu.Tap("settings_view/link/main/new");
        };
        open();
        menu.Type("settings_view/link/enter/code", server.GetPlayers().MakeAccountToken(anna, server.Now()).token);
        TapTwice("settings_view/link/enter/confirm");
        Touch::PressBack();
        menu.world.Run(10); // until the answer has come
        open();             // now the game asks whether to switch the account
        TapTwice("settings_view/link/warning/yes");
        menu.world.Run(1);
        TapTwice("settings_view/link/success/ok");
    }

    ButtonsOfTest menu;
    Backend& server = *LocalPeers::Current().GetBackend();
    const int64_t rowan = UserMethods::Player()->userId;
    const int64_t anna = OtherPlayers{server, rowan}.Add("Anna", /*number=*/"1234", "fox", 700);
};

struct KilledGames : testing::TestWithParam<Page> {
    ButtonsOfTest menu;
};

} // namespace

// Taps each button twice, leaves its view before the answer comes, then returns and taps it twice again.
TEST_P(ImpatientPlayers, GetEverythingOnce)
{
    const auto& [page, connection] = GetParam();
    for (const Button& button : menu.ButtonsOn(page)) {
        SCOPED_TRACE(button.name);
        button.prepare();
        menu.FinishRequestsAndGoHome();
        const Possessions before = PossessionsOnBackend();
        menu.network->delay = connection.delay;
        EXPECT_TRUE(menu.TapTwiceOn(button)) << "the button can't be tapped in " << menu.View();
        Touch::PressBack();
        menu.world.Run(0.6);
        if (connection.reopensMenus) menu.OpenMenusWithoutPopups();
        menu.TapTwiceOn(button); // unless the player has what they wanted, or the button has gone
        Touch::PressBack();
        menu.world.Run(15); // until all answers have come
        menu.network->delay = 0;
        menu.FinishRequestsAndGoHome();
        EXPECT_EQ(PossessionsOnBackend() - before, button.gain);
        ExpectSameAsBackend();
    }
}

INSTANTIATE_TEST_SUITE_P(, ImpatientPlayers, testing::Combine(testing::ValuesIn(Pages), testing::ValuesIn(Connections)),
                         [](const auto& test) {
                             return std::string(EnumeratorName(std::get<Page>(test.param))) +
                                    std::to_string(test.index % std::size(Connections));
                         });

TEST_P(ChangedAccounts, KeepTheirOwnData)
{
    menu.OpenPage(ButtonsOfTest::HomePage);
    menu.FinishRequestsAndGoHome();
    const auto rowansDocument = server.GetPlayers().ReadDocument(rowan, "private_client_read_write_type");
    menu.network->delay = GetParam().delay;
    if (GetParam().method == LoginBy::Code)
        LogInByCode();
    else
        LogInByPassword();
    ASSERT_TRUE(menu.world.RunUntil([] { return Scenes::GetCurrent() == "Splash"; }, 60));
    ASSERT_TRUE(menu.world.RunUntil([] { return Scenes::GetCurrent() == "Main"; }, 60));
    menu.network->delay = 0;
    menu.FinishRequestsAndGoHome();
    EXPECT_EQ(UserMethods::Player()->userId, anna);
    EXPECT_EQ(UserMethods::PlayerState().GamesWon, 12);
    EXPECT_EQ(CommerceMethods::AvailableCoins(), 70);
    ExpectSameAsBackend();
    EXPECT_EQ(server.GetPlayers().ReadDocument(rowan, "private_client_read_write_type"), rowansDocument);
}

INSTANTIATE_TEST_SUITE_P(, ChangedAccounts,
                         testing::Values(AccountChange{0.3, LoginBy::Password}, AccountChange{0.3, LoginBy::Code},
                                         AccountChange{3, LoginBy::Password}, AccountChange{3, LoginBy::Code}));

// Copies the player's files shortly after a button was tapped: a game that starts on the copy was killed at that
// moment. If the player hasn't got yet what the button brings, they tap the button again.
TEST_P(KilledGames, GiveEverythingOnce)
{
    const std::vector<Button> buttons = menu.ButtonsOn(GetParam());
    for (size_t i = 0; i < buttons.size(); ++i) {
        buttons[i].prepare();
        menu.FinishRequestsAndGoHome();
        const Possessions before = PossessionsOnBackend();
        menu.network->delay = 3;
        EXPECT_TRUE(menu.TapTwiceOn(buttons[i]))
            << "the button for " << buttons[i].name << " can't be tapped in " << menu.View();
        std::vector<std::unique_ptr<const CopiedFiles>> copies;
        for (const double seconds : {0.1, 4.0}) {
            menu.world.Run(seconds);
            copies.push_back(std::make_unique<const CopiedFiles>(menu.world));
        }
        menu.network->delay = 0;
        menu.FinishRequestsAndGoHome();
        for (const auto& files : copies) {
            SCOPED_TRACE(buttons[i].name + ", killed " + (files == copies.front() ? "before" : "after") +
                         " the answer");
            ButtonsOfTest restarted(files->folder, files->time);
            restarted.FinishRequestsAndGoHome();
            // A player who has the product doesn't want a second one.
            if (PossessionsOnBackend() - before == buttons[i].gain) restarted.lastWanted = menu.lastWanted;
            restarted.TapTwiceOn(restarted.ButtonsOn(GetParam())[i]);
            restarted.FinishRequestsAndGoHome();
            EXPECT_EQ(PossessionsOnBackend() - before, buttons[i].gain);
            ExpectSameAsBackend();
        }
    }
}

INSTANTIATE_TEST_SUITE_P(, KilledGames, testing::ValuesIn(Pages),
                         [](const auto& test) { return std::string(EnumeratorName(test.param)); });
