/*
 * Runs the game in child processes, kills them at varying moments and checks that no won match is
 * lost that was reported as saved. `GameProcess` starts this same program again with a filter for
 * one disabled test, which plays in real time in the folder named by an environment variable. The
 * child reports by short lines on its standard output, which the parent reads through a pipe, so
 * their wording has to match on both sides. One test kills many games on one folder; the other
 * keeps a game running while its server is replaced by an empty one.
 */
#include "helpcentre/ZelCenter.h"
#include "peers/backend/BackendServer.h"
#include "platform/objects/Scenes.h"
#include "platform/objects/World.h"
#include "platform/text/Guid.h"
#include "platform/touch/Touch.h"
#include "services/Methods.h"
#include "services/player/UserMethods.h"

#include <fcntl.h>
#include <gtest/gtest.h>
#include <poll.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <array>
#include <csignal>
#include <cstdlib>
#include <filesystem>
#include <random>
#include <sstream>
#include <thread>

using namespace std::chrono_literals;

namespace {

constexpr const char* FolderVariable = "TARNWICK_TEST_FOLDER";
constexpr const char* ServerVariable = "TARNWICK_TEST_SERVER";
constexpr const char* KillsVariable = "TARNWICK_TEST_KILLS"; // how many games are killed; 100 make a thorough test

// Writes past the buffers of stdio, which a killed process wouldn't flush. Text and line break go
// out in one call: "saved 13" makes 9 bytes.
void Print(const std::string& line) { (void)!write(STDOUT_FILENO, (line + "\n").c_str(), line.size() + 1); }

// Runs the test `Kills.DISABLED_Game` in another process, and reads what it prints.
class GameProcess {
public:
    explicit GameProcess(const std::filesystem::path& folder)
    {
        // Has to be set before the spawn, as the child gets a copy of `environ`.
        setenv(FolderVariable, folder.c_str(), 1);
        // With O_CLOEXEC, the child loses both descriptors when the program starts and keeps only
        // the copy made as its standard output.
        int output[2];
        (void)!pipe2(output, O_CLOEXEC);
        m_output = output[0];
        posix_spawn_file_actions_t actions;
        posix_spawn_file_actions_init(&actions);
        posix_spawn_file_actions_adddup2(&actions, output[1], STDOUT_FILENO);
        posix_spawn_file_actions_addopen(&actions, STDERR_FILENO, "/dev/null", O_WRONLY, 0);
        std::string program = "/proc/self/exe", filter = "--gtest_filter=Kills.DISABLED_Game",
                    disabled = "--gtest_also_run_disabled_tests";
        std::array<char*, 4> arguments{program.data(), filter.data(), disabled.data(), nullptr};
        posix_spawn(&m_process, program.c_str(), &actions, nullptr, arguments.data(), environ);
        posix_spawn_file_actions_destroy(&actions);
        // While the parent held this end open, `read` couldn't report the end of the output after
        // the child's death.
        close(output[1]);
    }
    ~GameProcess()
    {
        Kill();
        close(m_output);
    }

    // Returns all that the process has printed.
    std::string Kill()
    {
        // The id is 0 once the process has been killed, so the destructor may call this again.
        // `kill` with 0 would hit the parent's whole process group.
        if (m_process != 0) {
            kill(m_process, SIGKILL);
            waitpid(std::exchange(m_process, 0), nullptr, 0);
            // Fetches what was still in the pipe. It normally ends sooner than after a second,
            // when the pipe has no writer left.
            ReadOutput(1s);
        }
        return m_printed;
    }

    // Reads for this time, or until the process has printed `text`: then returns true.
    bool ReadOutput(std::chrono::milliseconds time, std::string_view text = NeverPrinted)
    {
        const auto end = std::chrono::steady_clock::now() + time;
        while (true) {
            const auto left =
                std::chrono::duration_cast<std::chrono::milliseconds>(end - std::chrono::steady_clock::now());
            pollfd handle{m_output, POLLIN, 0};
            // A negative timeout would make `poll` wait without limit, so the remaining time is
            // held at 0 or above.
            if (poll(&handle, 1, static_cast<int>(std::max(left, 0ms).count())) <= 0) return false;
            std::array<char, 4096> buffer;
            const ssize_t count = read(m_output, buffer.data(), buffer.size());
            if (count <= 0) return false;
            m_printed.append(buffer.data(), static_cast<size_t>(count));
            // Searches all output so far, as a text may be split between two reads, such as "sav"
            // and "ed 3".
            if (m_printed.find(text) != m_printed.npos) return true;
        }
    }

private:
    static constexpr std::string_view NeverPrinted = "\n\n";

    pid_t m_process = 0;
    int m_output = -1;
    std::string m_printed;
};

} // namespace

// What a `GameProcess` runs: it starts the game, accepts the terms if they are shown, and counts up the player's won
// matches until it is killed. It prints "terms" when it accepts them, "player 1 has 12" at a login of player 1 with 12
// won matches, and "saved 13" once 13 won matches have reached the disk.
TEST(Kills, DISABLED_Game)
{
    const char* folder = std::getenv(FolderVariable);
    // Without the variable there is no parent to end the endless loop below.
    if (!folder) GTEST_SKIP();
    const char* server = std::getenv(ServerVariable);
    World world({.dataFolder = folder, .inRealTime = true, .serverAddress = server ? server : ""});
    Scenes::Load("Splash");
    bool hasPlayer = false;
    Object listener;
    world.Step(0); // loads the scene
    UserMethods::OnLogin().Add(&listener, [&](TarnwickUser& user) {
        hasPlayer = true;
        Print("player " + std::to_string(user.userId) + " has " + std::to_string(UserMethods::PlayerState().GamesWon));
    });
    int winsBeingSaved = 0; // 0: nothing is being saved
    for (int frame = 0;; ++frame) {
        std::this_thread::sleep_for(1ms);
        world.Step(1.0 / 60);
        // Taps every half second until the terms close, so "terms" may be printed more than once.
        if (ZelCenterTool::ZelCenter::IsOpen() && frame % 30 == 0) {
            Print("terms");
            Touch::Tap(0, -240);
        }
        if (!hasPlayer) continue;
        // Comes before the next win is counted, so one win is saved at a time: 12 becomes 13, and
        // "saved 13" follows in a later frame, once the persistence is idle.
        if (winsBeingSaved != 0 && !Methods::Persistence()->IsBusy())
            Print("saved " + std::to_string(std::exchange(winsBeingSaved, 0)));
        if (winsBeingSaved != 0 || frame % 5 != 0) continue;
        winsBeingSaved = ++UserMethods::PlayerState().GamesWon;
        UserMethods::UpdatePlayerState();
    }
}

TEST(Kills, LoseNothingThatIsOnTheDisk)
{
    const std::filesystem::path folder = std::filesystem::temp_directory_path() / NewGuid();
    const char* killsWanted = std::getenv(KillsVariable);
    const int kills = killsWanted ? std::atoi(killsWanted) : 8;
    const auto seed = static_cast<unsigned>(std::random_device()());
    SCOPED_TRACE("seed " + std::to_string(seed));
    std::mt19937 random(seed);
    int64_t player = 0;
    int saved = 0, logins = 0;
    // Skips words it doesn't know, such as the test framework's own output. `player` and `saved`
    // last from round to round, so each login is compared with what earlier games had saved.
    const auto check = [&](const std::string& output) {
        std::istringstream words(output);
        for (std::string word; words >> word;)
            if (word == "terms") {
                EXPECT_EQ(player, 0) << "a known player is asked for the terms";
            } else if (word == "saved") {
                words >> saved;
            } else if (word == "player") {
                int64_t id = 0;
                int won = 0;
                words >> id >> word >> won; // "player 1 has 12"
                if (player != 0) EXPECT_EQ(id, player) << "the game has started with another player";
                // More is allowed: a game killed between writing and printing leaves 13 on the
                // disk after "saved 12".
                EXPECT_GE(won, saved) << "won matches were lost that had been saved";
                player = id;
                ++logins;
            }
    };
    for (int round = 0; round < kills; ++round) {
        GameProcess game(folder);
        // Every other game is killed while it starts, the rest after the player has won something.
        if (round % 2 == 1) EXPECT_TRUE(game.ReadOutput(60s, "saved"));
        game.ReadOutput(std::chrono::milliseconds(random() % 1500));
        check(game.Kill());
    }
    GameProcess last(folder);
    EXPECT_TRUE(last.ReadOutput(60s, "player"));
    last.ReadOutput(100ms);
    check(last.Kill());
    // With 8 kills, rounds 1, 3, 5 and 7 and the last game must log in: 8 / 2 + 1 = 5.
    EXPECT_GE(logins, kills / 2 + 1) << "a game that wasn't killed during its start has printed no login";
    EXPECT_GT(saved, 0) << "no game has saved anything, so nothing could be lost";
    std::filesystem::remove_all(folder);
}

TEST(LostServerData, LocksNoPlayerOut)
{
    const std::filesystem::path folder = std::filesystem::temp_directory_path() / NewGuid();
    const World world; // the settings below are those of the current world
    // The two servers start with different ids, so the id in the output tells which one has
    // registered the player.
    const auto serve = [](int64_t firstPlayerId, int port) {
        return std::make_unique<BackendServer>(
            std::make_shared<Backend>(Backend::Options{.settings = OstrelConnector::ConnectorSettings::Current(),
                                                       .firstPlayerId = firstPlayerId}),
            "127.0.0.1", port);
    };
    constexpr int AnyFreePort = 0;
    auto server = serve(2'000'000, AnyFreePort);
    const int port = server->GetPort();
    setenv(ServerVariable, ("http://127.0.0.1:" + std::to_string(port)).c_str(), 1);
    GameProcess game(folder);
    unsetenv(ServerVariable); // the process has its own copy
    EXPECT_TRUE(game.ReadOutput(60s, "player 2000000 has 0"));
    EXPECT_TRUE(game.ReadOutput(60s, "saved 3"));
    // The old server has to release the port first: a plain assignment would build the new one
    // while the old one still held it.
    server.reset();
    server = serve(3'000'000, port);
    EXPECT_TRUE(game.ReadOutput(60s, "player 3000000")) << "the new server hasn't registered the player anew";
    game.Kill();
    std::filesystem::remove_all(folder);
}
