#include "connector/ConnectorSettings.h"
#include "connector/Times.h"
#include "peers/backend/Backend.h"
#include "peers/backend/BackendServer.h"
#include "peers/realtime/RealtimeListener.h"
#include "peers/realtime/RealtimeServers.h"
#include "platform/json/Record.h"
#include "platform/log/Debug.h"
#include "platform/log/Log.h"
#include "platform/objects/World.h"

#include <sys/resource.h>

#include <csignal>
#include <cstdlib>
#include <exception>
#include <iostream>
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>

namespace {

constexpr std::string_view Help = R"(Tarnwick's servers, for games that are started with --server.

  --port NUMBER     the port that the backend listens on; 8080 by default
  --data FOLDER     where the players' data is kept; by default it is lost when the program ends. When players ask
                    for a copy of their data, the e-mail with it is put in the folder's `outbox`, ready to be sent
  --forget-after DAYS
                    how long a player who wants to be forgotten can change their mind; 7 days by default
  --help            prints this text
)";

struct Options {
    bool wantsHelp = false;
    int port = 8080;
    std::filesystem::path database = ":memory:";
    Privacy::Rules privacy;
};

int64_t ReadNumber(const std::string& name, const std::string& value, int64_t least, int64_t most)
{
    const auto number = ReadJson<int64_t>(value);
    if (!number || *number < least || *number > most)
        throw std::runtime_error(name + " needs a number from " + std::to_string(least) + " to " +
                                 std::to_string(most) + ", not " + value);
    return *number;
}

Options ReadOptions(std::span<char*> arguments)
{
    Options options;
    for (size_t i = 0; i < arguments.size(); ++i) {
        const std::string name = arguments[i];
        const auto value = [&] {
            if (i + 1 == arguments.size()) throw std::runtime_error(name + " needs a value");
            return std::string(arguments[++i]);
        };
        if (name == "--help")
            options.wantsHelp = true;
        else if (name == "--port")
            options.port = static_cast<int>(ReadNumber(name, value(), 1, 65'535));
        else if (name == "--data") {
            const std::filesystem::path folder = value();
            options.database = folder / "backend.sqlite";
            options.privacy.outbox = folder / "outbox";
        } else if (name == "--forget-after")
            options.privacy.forgetsAfter = ReadNumber(name, value(), 0, 36'500) * Times::MillisecondsPerDay;
        else
            throw std::runtime_error("there is no option " + name + "; --help lists them");
    }
    return options;
}

void Serve(const Options& options)
{
    // These signals stop the servers. They are blocked in all threads that start from here, and `sigwait` gets them.
    sigset_t stopSignals;
    sigemptyset(&stopSignals);
    sigaddset(&stopSignals, SIGINT);
    sigaddset(&stopSignals, SIGTERM);
    // SIGHUP comes when the terminal is closed. Under `nohup` it is ignored, and has to stay so.
    struct sigaction hangUp{};
    sigaction(SIGHUP, nullptr, &hangUp);
    if (hangUp.sa_handler != SIG_IGN) sigaddset(&stopSignals, SIGHUP);
    pthread_sigmask(SIG_BLOCK, &stopSignals, nullptr);

    // Each client needs an open socket, and the shell's limit is too low for many of them.
    rlimit openFiles{};
    getrlimit(RLIMIT_NOFILE, &openFiles);
    openFiles.rlim_cur = openFiles.rlim_max;
    setrlimit(RLIMIT_NOFILE, &openFiles);

    Debug::SetProduction(false); // prints errors such as a damaged database or a full disk
    Log::SetLowestPrintedLevel(LogLevel::Warning);
    if (options.database != ":memory:") std::filesystem::create_directories(options.database.parent_path());
    World world({.inRealTime = true}); // needed to load the settings
    // All servers listen only on this machine, so the public address is for other games on it.
    const auto backend =
        std::make_shared<Backend>(Backend::Options{.settings = OstrelConnector::ConnectorSettings::Current(),
                                                   .database = options.database,
                                                   .firstPlayerId = Players::RandomFirstId(),
                                                   .publicAddress = "http://127.0.0.1:" + std::to_string(options.port),
                                                   .privacy = options.privacy});
    const RealtimeListener listener(backend->GetRealtimeServers(), {.finishesMatches = true});
    const BackendServer server(backend, "127.0.0.1", options.port);
    // The command that starts a game with these servers.
    std::cout << "play --server http://127.0.0.1:" << server.GetPort() << std::endl;

    int signal = 0;
    sigwait(&stopSignals, &signal);
}

} // namespace

int main(int count, char** arguments)
try {
    const Options options = ReadOptions(std::span(arguments, static_cast<size_t>(count)).subspan(1));
    if (options.wantsHelp)
        std::cout << Help;
    else
        Serve(options);
    return EXIT_SUCCESS;
} catch (const std::exception& error) {
    std::cerr << "tarnwick_peers: " << error.what() << '\n';
    return EXIT_FAILURE;
}
