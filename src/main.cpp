/*
 * Reads the command line and runs the game in a window. Play() claims the data folder, makes the
 * world and the window, sets the device and the sound output, and loads the first scene; after the
 * window's loop it quits the world and checks the templates. Errors on the way are thrown as
 * exceptions, which main() prints and turns into a failing exit code.
 */
#include "platform/device/DesktopDevice.h"
#include "platform/files/DataFolder.h"
#include "platform/log/Debug.h"
#include "platform/net/HttpClient.h"
#include "platform/objects/Scenes.h"
#include "platform/objects/Template.h"
#include "platform/objects/World.h"
#include "platform/sound/Audio.h"
#include "platform/sound/SoundOutput.h"
#include "platform/window/Window.h"
#include "services/OwnBackend.h"

#include <unistd.h>

#include <cstdlib>
#include <exception>
#include <iostream>
#include <random>
#include <span>
#include <stdexcept>

namespace {

constexpr std::string_view FirstScene = "Splash";

constexpr std::string_view Help = R"(Tarnwick, a word game for two.

  --server ADDRESS  the backend to play on; by default the game runs its own
  --data FOLDER     where the player's progress is kept
  --scene NAME      the scene to begin with
  --debug           prints a log, and adds a menu for testing
  --help            prints this text
)";

struct Options {
    bool wantsHelp = false;
    std::string server; // empty: as the build says
    std::filesystem::path dataFolder;
    std::string scene{FirstScene};
    bool isDebugMode = false;
};

// A variable that is set but empty counts as missing. If only HOME is set, to /home/player, the
// result is /home/player/.local/share/tarnwick.
std::filesystem::path DefaultDataFolder()
{
    if (const char* folder = std::getenv("XDG_DATA_HOME"); folder && *folder)
        return std::filesystem::path(folder) / "tarnwick";
    if (const char* home = std::getenv("HOME"); home && *home)
        return std::filesystem::path(home) / ".local/share/tarnwick";
    throw std::runtime_error("there is no home folder to keep the progress in: name one with --data");
}

Options ReadOptions(std::span<char*> arguments)
{
    Options options;
    for (size_t i = 0; i < arguments.size(); ++i) {
        const std::string_view name = arguments[i];
        // Moves `i` on, so that the loop doesn't read the value as an option. The value is taken
        // as it is, even if it begins with dashes.
        const auto nextArgument = [&] {
            if (i + 1 == arguments.size()) throw std::runtime_error(std::string(name) + " needs a value");
            return std::string(arguments[++i]);
        };
        if (name == "--help")
            options.wantsHelp = true;
        else if (name == "--server")
            options.server = nextArgument();
        else if (name == "--data")
            options.dataFolder = nextArgument();
        else if (name == "--scene")
            options.scene = nextArgument();
        else if (name == "--debug")
            options.isDebugMode = true;
        else
            throw std::runtime_error("there is no option " + std::string(name) + "; --help lists them");
    }
    // Done after all options are read, because DefaultDataFolder() throws without a home folder:
    // --help and --data have to work there too.
    if (options.dataFolder.empty() && !options.wantsHelp) options.dataFolder = DefaultDataFolder();
    return options;
}

// Throws an error that lists all mistakes in the game's templates, if there are any.
void CheckAuthoredData()
{
    std::string faults;
    for (const std::string& fault : Template::Faults())
        faults += "\n  " + fault;
    if (!faults.empty()) throw std::runtime_error("the game's data has mistakes:" + faults);
}

void Play(const Options& options)
{
    // Comes before the world and the window are made, so a second run on the same folder ends
    // without opening either.
    if (!DataFolder(options.dataFolder).Lock())
        throw std::runtime_error("the game runs already; a second player needs another folder, named with --data");
    if (options.isDebugMode) Debug::SetProduction(false);
    World world({.dataFolder = options.dataFolder,
                 .randomSeed = std::random_device()(),
                 .inRealTime = true,
                 .serverAddress = options.server});
    // Made after the world, and therefore destroyed before it when Play() returns.
    Window window("Tarnwick");
    // Asked for here instead of using `options.server`, which is empty when the build decides.
    const std::string server = OwnBackend::GetConfiguredServer();
    // Without a server, the backend inside the game is used.
    const bool playsWithoutNetwork = server.empty() || HttpClient::IsOnThisMachine(server);
    Device::Use(std::make_shared<DesktopDevice>(DesktopDevice::Options{.playsWithoutNetwork = playsWithoutNetwork}));
    Audio::SetOutput(SoundOutput::Open());

    Scenes::Load(options.scene);
    world.Step(/*seconds=*/0);
    if (Scenes::Roots().empty()) CheckAuthoredData(); // the scene couldn't be loaded: the window would stay empty
    window.Run(world);
    world.Quit();
    Audio::SetOutput(/*output=*/nullptr);
    // A mistake found here still makes the run end with an error message and a failing exit code,
    // though the game itself is over.
    CheckAuthoredData(); // now for all templates that the player has come across
}

} // namespace

int main(int count, char** arguments)
try {
    // The first argument is the program's name, not an option.
    const Options options = ReadOptions(std::span(arguments, static_cast<size_t>(count)).subspan(1));
    if (options.wantsHelp)
        std::cout << Help;
    else
        Play(options);
    return EXIT_SUCCESS;
} catch (const std::exception& error) {
    std::cerr << "tarnwick: " << error.what() << '\n';
    if (!isatty(STDERR_FILENO)) Window::ShowMessage("Tarnwick", error.what()); // there is no terminal to read it in
    return EXIT_FAILURE;
}
