/*
 * Starts the game several times on one data folder and checks what the player finds again: the
 * account that belongs to each server, the progress after the database was damaged, the configured
 * server, and the notice about the damage. A GameRun is one start of the game. Runs are enclosed
 * in scopes, so that one has ended before the next opens the same folder or the test touches the
 * files. The fixture provides that folder and removes it at the end.
 */
#include "helpcentre/ZelCenter.h"
#include "peers/LocalPeers.h"
#include "peers/backend/Database.h"
#include "platform/drawing/Screen.h"
#include "platform/files/Preferences.h"
#include "platform/files/Resources.h"
#include "platform/log/Debug.h"
#include "platform/objects/SceneObject.h"
#include "platform/text/Guid.h"
#include "platform/touch/Touch.h"
#include "services/OwnBackend.h"
#include "services/commerce/CommerceMethods.h"
#include "services/player/UserMethods.h"
#include "tests/support/MenuOfTest.h"
#include "ui/texts/LanguageSelection.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <functional>
#include <regex>

namespace fs = std::filesystem;
using ZelCenterTool::ZelCenter;

namespace {

constexpr const char* PrivateType = "private_client_read_write_type"; // the type of the player's document
constexpr int32_t Coins = 1;

// One run of the game, without its screens. Several runs use the same folder. Without `server`, the game runs its own.
struct GameRun : Object {
    // The world is built first, since what follows takes place in it. A given server is joined
    // before the game's system is created, so that it is there when the game logs in.
    explicit GameRun(const fs::path& folder, std::shared_ptr<Backend> server = nullptr) : world({.dataFolder = folder})
    {
        if (server) LocalPeers::Join(std::move(server));
        SceneObject::Instantiate("menu_cameras");
        SceneObject::Instantiate("game_system");
        UserMethods::OnLogin().Add(this, [this](TarnwickUser&) { ++logins; });
    }
    // Accepts the terms if they are shown. Returns false if there is no login within 30 seconds.
    bool WaitForLogin()
    {
        // Waits for a login that comes after the call: if one was counted before, there must be
        // two. The terms are tapped again at each check for as long as they are open.
        return world.RunUntil(
            [this, before = logins] {
                if (ZelCenter::IsOpen()) Touch::Tap(0, -240);
                return logins > before;
            },
            30);
    }
    // Plays no match, but raises the counter and sends the state. The half second lets the change
    // arrive before the run is ended or the backend is read.
    void Win(int32_t matches)
    {
        UserMethods::PlayerState().GamesWon += matches;
        UserMethods::UpdatePlayerState();
        world.Run(0.5);
    }
    static Backend& Server() { return *LocalPeers::Current().GetBackend(); }

    World world;
    int logins = 0;
};

class ReturningPlayer : public testing::Test {
protected:
    // The runs are local to the test's body, so they have ended before the folder is removed.
    ~ReturningPlayer() override { fs::remove_all(folder); }

    // A new name for each test keeps its data apart from that of other tests. It must stay
    // declared before `database`, which is built from it.
    const fs::path folder = fs::temp_directory_path() / NewGuid();
    const fs::path database = folder / "backend.sqlite";
};

void Overwrite(const fs::path& file, size_t from, size_t count)
{
    // Opening for reading as well keeps the content; with `out` alone, the file would be emptied
    // first.
    std::fstream stream(file, std::ios::in | std::ios::out | std::ios::binary);
    stream.seekp(static_cast<std::streamoff>(from));
    // Stops at the end of the file, so that its size doesn't change: from 4096 with the whole size
    // as count, it writes size - 4096 bytes. `from` must not lie beyond the end.
    stream << std::string(std::min<size_t>(count, fs::file_size(file) - from), 'x');
}

} // namespace

// Changes between the game's own backend and another server in the same folder. The wins must go
// on separately: the server finds 0 and then 1, the own backend 12 and then 13.
TEST_F(ReturningPlayer, HasAnotherAccountOnEachServer)
{
    int64_t idOnOwnBackend = 0;
    {
        GameRun run(folder);
        ASSERT_TRUE(run.WaitForLogin());
        run.Win(12);
        idOnOwnBackend = UserMethods::Player()->userId;
    }
    Backend::Options options{.settings = OstrelConnector::ConnectorSettings()}; // replaced below
    {
        const World world; // the settings are those of the current world
        options.settings = OstrelConnector::ConnectorSettings::Current();
    }
    // The server's ids start at a random number, as the test expects an id that differs from the
    // one on the game's own backend.
    options.firstPlayerId = Players::RandomFirstId();
    // Is held here, outside the runs, so that the account made in the first round still exists in
    // the second.
    const auto server = std::make_shared<Backend>(options);
    for (int32_t round = 0; round < 2; ++round) {
        {
            GameRun run(folder, server);
            ASSERT_TRUE(run.WaitForLogin());
            EXPECT_NE(UserMethods::Player()->userId, idOnOwnBackend);
            EXPECT_EQ(UserMethods::PlayerState().GamesWon, round);
            run.Win(1);
        }
        GameRun run(folder);
        ASSERT_TRUE(run.WaitForLogin());
        EXPECT_EQ(UserMethods::Player()->userId, idOnOwnBackend);
        EXPECT_EQ(UserMethods::PlayerState().GamesWon, 12 + round);
        run.Win(1);
    }
}

// The game's own backend restores a damaged database from what the game itself has stored.
TEST_F(ReturningPlayer, LosesNothingToADamagedDatabase)
{
    struct {
        int64_t id = 0;
        int64_t coins = 0;
    } before;
    {
        // Gives the account something of each kind that could be lost: coins, three copies of a
        // card, a name and twelve wins.
        GameRun run(folder);
        ASSERT_TRUE(run.WaitForLogin());
        const int64_t id = UserMethods::Player()->userId;
        GameRun::Server().GetPlayers().GetBooks().Book(id, Coins, 500, "test", /*now=*/0);
        GameRun::Server().GetPlayers().GetBooks().AddToInventory(id, "b_mirror", 3);
        auto named = std::make_shared<TarnwickUser>(*UserMethods::Player());
        named->userNameForTag = "Robin";
        UserMethods::UpdateUsername(named, /*receiver=*/nullptr);
        run.Win(12);
    }
    {
        GameRun run(folder); // learns of the money, which was added on the backend only
        ASSERT_TRUE(run.WaitForLogin());
        run.world.Run(1);
        before = {UserMethods::Player()->userId, CommerceMethods::AvailableCoins()};
        // Only the 500 booked above are certain; whatever else the account has is kept in `before`
        // and compared later.
        EXPECT_GE(before.coins, 500);
    }
    constexpr size_t PageSize = 4096;
    size_t documentsPage = 0; // where the table `documents` begins; pages are counted from 1
    {
        // Opened between two runs and closed again by the scope, before the files are copied.
        Database opened(database);
        documentsPage = opened.Run("SELECT rootpage FROM sqlite_schema WHERE name = 'documents'")[0].Integer(0);
    }
    const fs::path earlierDamage = database.string() + ".damaged1"; // a damaged database that was put aside before
    constexpr std::string_view EarlierContent = "earlier";
    std::ofstream(earlierDamage) << EarlierContent;
    const fs::path undamagedCopy = fs::temp_directory_path() / NewGuid();
    // The copy includes the file put aside earlier, so that each kind of damage meets it again.
    fs::copy(folder, undamagedCopy, fs::copy_options::recursive);
    const auto size = static_cast<size_t>(fs::file_size(database));
    // Replaces the whole content, because opening the stream like this empties the file.
    const auto write = [&](const std::string& bytes) { std::ofstream(database, std::ios::binary) << bytes; };
    // The offsets follow SQLite's format: a header of 100 bytes, followed on the first page by the
    // list of tables. As pages count from 1, a table on page 5 would begin at (5 - 1) * 4096 =
    // 16384. The cut within a page leaves 3 * 4096 + 17 = 12305 bytes, which is three pages and a
    // bit of the fourth.
    const std::pair<const char*, std::function<void()>> damages[] = {
        {"missing", [&] { fs::remove(database); }},
        {"empty", [&] { write(""); }},
        {"a text", [&] { write("This is no database, but somebody's shopping list: bread, cheese, two lanterns."); }},
        {"zeros", [&] { write(std::string(size, '\0')); }},
        {"without its header", [&] { Overwrite(database, /*from=*/0, /*count=*/100); }},
        {"without its list of tables", [&] { Overwrite(database, /*from=*/100, /*count=*/3000); }},
        {"cut in half", [&] { fs::resize_file(database, size / 2); }},
        {"cut within a page", [&] { fs::resize_file(database, PageSize * 3 + 17); }},
        {"overwritten but for the first page", [&] { Overwrite(database, PageSize, size); }},
        {"with one table overwritten", [&] { Overwrite(database, (documentsPage - 1) * PageSize, PageSize); }},
    };
    for (const auto& [name, damage] : damages) {
        SCOPED_TRACE(name);
        // Starts again from the undamaged copy, so that neither the damage nor the extra win of
        // the previous round is carried over.
        fs::remove_all(folder);
        fs::copy(undamagedCopy, folder, fs::copy_options::recursive);
        damage();
        GameRun run(folder);
        ASSERT_TRUE(run.WaitForLogin());
        run.world.Run(8); // some damage is only noticed after the login
        EXPECT_TRUE(UserMethods::LoggedIn());
        EXPECT_EQ(UserMethods::Player()->userId, before.id);
        EXPECT_EQ(UserMethods::PlayerState().GamesWon, 12);
        EXPECT_EQ(UserMethods::Player()->userNameForTag, "Robin");
        run.Win(1); // must reach the restored database
        const auto document = GameRun::Server().GetPlayers().ReadDocument(before.id, PrivateType);
        // 12 restored wins and the one just added. If there is no document, an empty object is
        // parsed instead, so that the missing value isn't accessed.
        EXPECT_EQ(ReadJson<TWUserState>(document.value_or("{}"))->GamesWon, 13);
        EXPECT_EQ(GameRun::Server().GetPlayers().GetBooks().GetBalance(before.id, Coins), before.coins);
        EXPECT_EQ(GameRun::Server().GetPlayers().GetBooks().CountOwned(before.id, "b_mirror"), 3);
        EXPECT_EQ(fs::file_size(earlierDamage), EarlierContent.size())
            << "a database that was put aside earlier has been overwritten";
    }
    // Lies beside the fixture's folder, because that one is deleted in each round, and so has to
    // be removed separately.
    fs::remove_all(undamagedCopy);
}

TEST_F(ReturningPlayer, StaysOnTheSameServerInDebugMode)
{
    // A build whose settings name a server.
    std::string settings(Resources::Load("settings/backend.json")->Text());
    // Puts the new entry right after the first brace, then removes the empty one, so that the key
    // occurs once. The pattern doesn't match the new entry, whose value isn't empty.
    settings.insert(settings.find('{') + 1, R"("stagingUrl": "https://here.example/", )");
    settings = std::regex_replace(settings, std::regex(R"("stagingUrl": "",)"), "");
    const fs::path resources = Resources::Folder();
    fs::create_directories(folder / "settings");
    std::ofstream(folder / "settings/backend.json") << settings;
    // Must be set before the world is created, so that it finds the changed settings.
    Resources::SetFolder(folder);
    {
        const World world;
        for (const bool isProduction : {true, false}) {
            Debug::SetProduction(isProduction);
            // The slash at the end of the configured address is expected to be dropped.
            EXPECT_EQ(OwnBackend::GetConfiguredServer(), "https://here.example")
                << (isProduction ? "without" : "with") << " debug mode";
        }
    }
    // The folder applies beyond this test, so later tests need the earlier one back.
    Resources::SetFolder(resources);
}

TEST_F(ReturningPlayer, IsToldOnceThatDataWasDamaged)
{
    MenuOfTest menu;
    LanguageSelection::SetAppLanguage(Language::de);
    LanguageSelection::SetLocaliseFileFromLanguage();
    UserMethods::PlayerState().TutorialPlayed = true;
    // Sets the mark directly, without damaging a database.
    Preferences::Current().Set(OwnBackend::WasDamagedKey, 1);
    for (const bool isTold : {true, false}) {
        // The first time the menus load, the alert must appear; the second time, the mark must no
        // longer have an effect.
        Scenes::Load("Main");
        menu.world.Run(6);
        EXPECT_EQ(MenuOfTest::View() == "alert", isTold)
            << (isTold ? "the player isn't told" : "the player is told again");
        // The bool becomes a digit: data_damaged_1 shows the alert, data_damaged_0 the menus
        // without it.
        Screen::Save("data_damaged_" + std::to_string(isTold));
    }
}
