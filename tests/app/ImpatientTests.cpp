#include "connector/Encryption.h"
#include "tests/app/ButtonsOfTest.h"
#include "tests/support/CopiedFiles.h"

namespace {

constexpr Page Pages[] = {Page::Shop, Page::Cards, Page::Home, Page::AfterMatch, Page::Friends, Page::Cups};

struct Line {
    double delay;            // of each answer, in seconds
    bool comesBackFromMatch; // before it is pressed again
};
constexpr Line Lines[] = {{0.3, false}, {3, false}, {9, true}};

struct ImpatientFingers : testing::TestWithParam<std::tuple<Page, Line>> {
    ButtonsOfTest menu;
};

struct NewAccount {
    double delay;
    bool byCode; // else by name and password
};

struct ChangedAccounts : testing::TestWithParam<NewAccount> {
    ChangedAccounts()
    {
        Players& players = server.GetPlayers();
        TarnwickUser user = *players.ReadFull(anna);
        user.password = OstrelConnector::Encryption::Encode("secret");
        players.Update(anna, user);
        players.WriteDocument(anna, "private_client_read_write_type",
                              WriteJson(TWUserState{.Version = 5, .Owner = anna, .GamesWon = 12}));
        players.GetBooks().Book(anna, 1, 70, "test", 0);
    }
    void Press(const char* button) { menu.TapTwice(MenuOfTest::Find(button).GetTransform().GetPosition()); }
    void LogIn()
    {
        menu.Tap("menu/pages/home/lantern");
        menu.Tap("profile_view/login");
        for (const auto& [field, text] : {std::pair("username", "Anna"), {"tag", "1234"}, {"password", "secret"}})
            menu.Type("login_popup/" + std::string(field), text);
        Press("login_popup/confirm");
        Touch::PressBack();
    }
    void EnterCode()
    {
        const auto open = [this] {
            menu.Tap("menu/pages/home/upper/settings");
            menu.Tap("settings_view/content/rows/link");
            menu.Tap("settings_view/link/main/new");
        };
        open();
        menu.Type("settings_view/link/enter/code", server.GetPlayers().MakeAccountToken(anna, server.Now()).token);
        Press("settings_view/link/enter/confirm");
        Touch::PressBack();
        menu.world.Run(10);
        open();
        Press("settings_view/link/warning/yes");
        menu.world.Run(1);
        Press("settings_view/link/success/ok");
    }

    ButtonsOfTest menu;
    Backend& server = *LocalPeers::Current().GetBackend();
    const int64_t rowan = UserMethods::Player()->userId;
    const int64_t anna = OtherPlayers{server, rowan}.Add("Anna", "1234", "fox", 700);
};

struct GamesThatEndEarly : testing::TestWithParam<Page> {
    ButtonsOfTest menu;
};

} // namespace

// Each button is pressed twice, and again after the player has left and come back, on a slow line.
TEST_P(ImpatientFingers, GetEverythingOnce)
{
    const auto& [page, line] = GetParam();
    for (const Button& button : menu.On(page)) {
        SCOPED_TRACE(button.name);
        button.prepare();
        menu.TakeWhatIsThere();
        const Things before = ThingsInBooks();
        menu.network->delay = line.delay;
        EXPECT_TRUE(menu.Press(button)) << "out of reach in " << menu.View();
        Touch::PressBack();
        menu.world.Run(0.6);
        if (line.comesBackFromMatch) menu.OpenQuietMenus();
        menu.Press(button);
        Touch::PressBack();
        menu.world.Run(15);
        menu.network->delay = 0;
        menu.TakeWhatIsThere();
        EXPECT_EQ(ThingsInBooks() - before, button.brings);
        ExpectAsInBooks();
    }
}

INSTANTIATE_TEST_SUITE_P(, ImpatientFingers, testing::Combine(testing::ValuesIn(Pages), testing::ValuesIn(Lines)),
                         [](const auto& test) {
                             return std::string(EnumeratorName(std::get<Page>(test.param))) +
                                    std::to_string(test.index % std::size(Lines));
                         });

TEST_P(ChangedAccounts, KeepWhatIsTheirs)
{
    menu.OpenPage(2);
    menu.TakeWhatIsThere();
    const auto rowans = server.GetPlayers().ReadDocument(rowan, "private_client_read_write_type");
    menu.network->delay = GetParam().delay;
    if (GetParam().byCode)
        EnterCode();
    else
        LogIn();
    ASSERT_TRUE(menu.world.RunUntil([] { return Scenes::GetCurrent() == "Splash"; }, 60));
    ASSERT_TRUE(menu.world.RunUntil([] { return Scenes::GetCurrent() == "Main"; }, 60));
    menu.network->delay = 0;
    menu.TakeWhatIsThere();
    EXPECT_EQ(UserMethods::Player()->userId, anna);
    EXPECT_EQ(UserMethods::PlayerState().GamesWon, 12);
    EXPECT_EQ(CommerceMethods::AvailableCoins(), 70);
    ExpectAsInBooks();
    EXPECT_EQ(server.GetPlayers().ReadDocument(rowan, "private_client_read_write_type"), rowans);
}

INSTANTIATE_TEST_SUITE_P(, ChangedAccounts,
                         testing::Values(NewAccount{0.3, false}, NewAccount{0.3, true}, NewAccount{3, false},
                                         NewAccount{3, true}));

// Each copy of the files is a game that was killed at that moment. A player who comes back finds what they have
// pressed, or presses it again.
TEST_P(GamesThatEndEarly, GiveEverythingOnce)
{
    const std::vector<Button> buttons = menu.On(GetParam());
    for (size_t i = 0; i < buttons.size(); ++i) {
        buttons[i].prepare();
        menu.TakeWhatIsThere();
        const Things before = ThingsInBooks();
        menu.network->delay = 3;
        EXPECT_TRUE(menu.Press(buttons[i])) << buttons[i].name << " is out of reach in " << menu.View();
        std::vector<std::unique_ptr<const CopiedFiles>> moments;
        for (const double seconds : {0.1, 4.0}) {
            menu.world.Run(seconds);
            moments.push_back(std::make_unique<const CopiedFiles>(menu.world));
        }
        menu.network->delay = 0;
        menu.TakeWhatIsThere();
        for (const auto& files : moments) {
            SCOPED_TRACE(buttons[i].name + (files == moments.front() ? " on its way" : " answered"));
            ButtonsOfTest again(files->folder, files->time);
            again.TakeWhatIsThere();
            if (ThingsInBooks() - before == buttons[i].brings) again.bought = menu.bought;
            again.Press(again.On(GetParam())[i]);
            again.TakeWhatIsThere();
            EXPECT_EQ(ThingsInBooks() - before, buttons[i].brings);
            ExpectAsInBooks();
        }
    }
}

INSTANTIATE_TEST_SUITE_P(, GamesThatEndEarly, testing::ValuesIn(Pages),
                         [](const auto& test) { return std::string(EnumeratorName(test.param)); });
