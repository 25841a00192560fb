#include "platform/device/DesktopDevice.h"

#include "platform/device/PictureOrientation.h"
#include "platform/files/DataFolder.h"
#include "platform/log/Debug.h"
#include "platform/objects/Scenes.h"
#include "platform/objects/Time.h"
#include "platform/objects/World.h"
#include "platform/tasks/ExpectAnswer.h"
#include "platform/text/Address.h"
#include "platform/text/Guid.h"

#include <SDL2/SDL.h>
#include <fcntl.h>
#include <ifaddrs.h>
#include <net/if.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <cstdlib>
#include <fstream>
#include <sstream>
#include <thread>

extern char** environ;

namespace {

constexpr const char* PictureDialog = "zenity";
constexpr int NotStarted = -1; // also if the program was killed

struct ProgramResult {
    int status = NotStarted; // the program's exit status, if it has ended by itself
    std::string output;
};

// Where a program writes its output. If it is collected, `Run` waits until all processes that the program has started
// have ended, too. Programs that start others and leave them open therefore inherit the game's own output.
enum class Output { Collected, Inherited };

// Returns when the program has ended.
ProgramResult Run(std::vector<std::string> arguments, Output outputKind)
{
    std::vector<char*> argv;
    for (std::string& argument : arguments)
        argv.push_back(argument.data());
    argv.push_back(nullptr);

    int pipeEnds[2]; // to read from, and to write to
    if (pipe2(pipeEnds, O_CLOEXEC) != 0) return {};
    posix_spawn_file_actions_t actions;
    posix_spawn_file_actions_init(&actions);
    if (outputKind == Output::Collected) posix_spawn_file_actions_adddup2(&actions, pipeEnds[1], STDOUT_FILENO);
    pid_t process = 0;
    const bool started = posix_spawnp(&process, argv[0], &actions, nullptr, argv.data(), environ) == 0;
    posix_spawn_file_actions_destroy(&actions);
    // From here on, only the program may still hold this end. Reading stops once nobody does: at once, if the output
    // isn't collected.
    close(pipeEnds[1]);

    ProgramResult result;
    std::array<char, 4096> buffer;
    for (ssize_t count; started && (count = read(pipeEnds[0], buffer.data(), buffer.size())) > 0;)
        result.output.append(buffer.data(), static_cast<size_t>(count));
    close(pipeEnds[0]);
    int status = 0;
    if (started && waitpid(process, &status, 0) == process && WIFEXITED(status)) result.status = WEXITSTATUS(status);
    return result;
}

// Runs the program on a thread of its own, as it may wait for the player. `ExpectAnswer` lets the main thread call
// `whenEnded`.
void RunInBackground(std::vector<std::string> arguments, std::function<void(ProgramResult)> whenEnded,
                     Output output = Output::Collected)
{
    std::thread([arguments = std::move(arguments), output, tell = ExpectAnswer<ProgramResult>(std::move(whenEnded))] {
        tell(Run(arguments, output));
    }).detach();
}

void LogFailure(const std::string& program, const ProgramResult& result)
{
    if (result.status == NotStarted)
        Debug::LogWarning(program + " was killed, or can't be started: it may not be installed");
    else if (result.status != 0)
        Debug::LogWarning(program + " has failed with exit status " + std::to_string(result.status));
}

// Opens the address in the program that the player has set up for such addresses. If there is none, xdg-open ends with
// an error within seconds. On some desktops xdg-open ends only when the opened program does, and returns that program's
// error: after a late error, the address has been opened all the same.
void OpenOutside(const std::string& address, std::function<void(bool opened)> whenEnded)
{
    constexpr int64_t LongestSearch = 10'000; // milliseconds that xdg-open needs to find no program
    const auto report = [whenEnded = std::move(whenEnded), begin = Time::UtcNow()](const ProgramResult& result) {
        LogFailure("xdg-open", result);
        if (whenEnded) whenEnded(result.status == 0 || Time::UtcNow() - begin > LongestSearch);
    };
    RunInBackground({"xdg-open", address}, report, Output::Inherited);
}

void ShowWindow()
{
    SDL_Window* window = SDL_GL_GetCurrentWindow();
    if (!window) return;
    if (SDL_GetWindowFlags(window) & SDL_WINDOW_MINIMIZED) SDL_RestoreWindow(window);
    SDL_RaiseWindow(window);
}

PickedPicture ReadPickedPicture(const ProgramResult& result)
{
    constexpr int Cancelled = 1; // exit status of the dialog
    if (result.status == Cancelled) return {.outcome = PickedPicture::Outcome::Cancelled};
    const std::string file = result.output.substr(0, result.output.find('\n'));
    if (result.status != 0 || file.empty())
        return {.outcome = PickedPicture::Outcome::Failed,
                .error = "this desktop has no dialog to pick a file",
                .missingProgram = result.status == NotStarted ? PictureDialog : ""};
    std::ifstream stream(file, std::ios::binary);
    std::ostringstream content;
    content << stream.rdbuf();
    const std::string bytes = std::move(content).str();
    return {.outcome = PickedPicture::Outcome::Chosen,
            .file = file,
            .orientation = ReadPictureOrientation(std::as_bytes(std::span(bytes)))};
}

} // namespace

std::string DesktopDevice::GetId()
{
    constexpr std::string_view Name = "device_id";
    if (!m_id.empty()) return m_id;
    const DataFolder folder(World::Current().DataFolder());
    m_id = folder.Read(Name).value_or("");
    if (!m_id.empty()) return m_id;
    m_id = NewGuid();
    folder.Write(Name, m_id);
    return m_id;
}

std::string DesktopDevice::GetLocale()
{
    for (const char* name : {"LC_ALL", "LC_MESSAGES", "LANG"}) {
        const char* value = std::getenv(name);
        if (!value || !*value) continue;
        const std::string_view text = value;
        const std::string_view locale = text.substr(0, text.find_first_of(".@"));
        if (locale != "C" && locale != "POSIX") return std::string(locale);
        break; // "C" names no language, but the variables after it don't count any more
    }
    return "en_US";
}

std::string DesktopDevice::GetModel()
{
    std::string model;
    std::getline(std::ifstream("/sys/class/dmi/id/product_name"), model);
    return model.empty() ? "Linux" : model;
}

bool DesktopDevice::IsNetworkReachable()
{
    if (m_options.playsWithoutNetwork) return true; // the server runs on this machine
    ifaddrs* interfaces = nullptr;
    if (getifaddrs(&interfaces) != 0) return true; // unknown: let the game try
    bool reachable = false;
    for (const ifaddrs* entry = interfaces; entry; entry = entry->ifa_next) {
        const bool works = (entry->ifa_flags & IFF_UP) && (entry->ifa_flags & IFF_RUNNING);
        const int family = entry->ifa_addr ? entry->ifa_addr->sa_family : 0;
        reachable |= works && !(entry->ifa_flags & IFF_LOOPBACK) && (family == AF_INET || family == AF_INET6);
    }
    freeifaddrs(interfaces);
    return reachable;
}

bool DesktopDevice::Open(const std::string& address)
{
    OpenOutside(address, nullptr);
    return true;
}

void DesktopDevice::Share(std::string_view title, std::string_view text, std::function<void(bool)> whenShown)
{
    OpenOutside("mailto:?subject=" + EscapeForAddress(title) + "&body=" + EscapeForAddress(text), std::move(whenShown));
}

bool DesktopDevice::CopyText(std::string_view text)
{
    if (SDL_SetClipboardText(std::string(text).c_str()) == 0) return true;
    Debug::LogWarning(std::string("can't copy a text to the clipboard: ") + SDL_GetError());
    return false;
}

void DesktopDevice::PickPicture(std::function<void(const PickedPicture&)> whenPicked)
{
    RunInBackground(
        {PictureDialog, "--file-selection", "--file-filter=*.png *.jpg *.jpeg *.PNG *.JPG *.JPEG"},
        [whenPicked = std::move(whenPicked)](const ProgramResult& result) { whenPicked(ReadPickedPicture(result)); });
}

void DesktopDevice::ScheduleNotification(const LocalNotification& notification)
{
    m_notifications.push_back({Time::UtcNow() + notification.delay * 1000, notification}); // the delay is in seconds
}

// Shows the notifications that are due, and removes them from the list.
void DesktopDevice::Step()
{
    std::erase_if(m_notifications, [](const DueNotification& due) {
        if (due.time > Time::UtcNow()) return false;
        // notify-send ends when the notification is closed, and prints the chosen action: "default" for a click.
        RunInBackground({"notify-send", "--action=default=" + due.notification.title, "--", due.notification.title,
                         due.notification.body},
                        [whenOpened = due.notification.whenOpened](const ProgramResult& result) {
                            LogFailure("notify-send", result);
                            if (!result.output.starts_with("default")) return;
                            ShowWindow();
                            if (whenOpened) whenOpened();
                        });
        return true;
    });
}

void DesktopDevice::MoveToBackground()
{
    if (SDL_Window* window = SDL_GL_GetCurrentWindow()) SDL_MinimizeWindow(window);
}
