#include "platform/device/DesktopDevice.h"
#include "platform/device/PictureOrientation.h"
#include "platform/device/RecordingDevice.h"
#include "platform/log/Log.h"
#include "platform/objects/World.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <string>
#include <thread>

namespace {

// While an object of this class exists, a shell script is started in place of the desktop's program of that name.
struct ReplacedProgram {
    ReplacedProgram(const std::string& name, std::string_view script)
    {
        const std::filesystem::path folder = World::Current().DataFolder(), program = folder / name;
        std::ofstream(program) << "#!/bin/sh\n" << script << "\n";
        std::filesystem::permissions(program, std::filesystem::perms::owner_all);
        setenv("PATH", (folder.string() + ":" + originalPath).c_str(), 1);
    }
    ~ReplacedProgram() { setenv("PATH", originalPath.c_str(), 1); }

    const std::string originalPath = std::getenv("PATH");
};

// Steps the world until the text isn't empty, for some seconds at most.
void StepUntilSet(World& world, const std::string& answer)
{
    for (int wait = 0; answer.empty() && wait < 5000; ++wait) {
        world.Step();
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
}

} // namespace

TEST(Device, OpensOnlyWebPagesAndEmails)
{
    World world;
    const Log::Capture log;
    const std::vector<std::string> good = {"https://tarnwick.example/help?a=1&b=%20", "HTTP://a.example",
                                           "mailto:help@tarnwick.example?subject=Hello"};
    for (const std::string& address : good)
        EXPECT_TRUE(Device::Current().OpenAddress(address)) << address;
    const std::vector<std::string> bad = {
        "file:///etc/passwd",   "javascript:alert(1)",     "--help", "", "https", "https://a b",
        "https://a.example/\n", "https://a.example/\"; rm"};
    for (const std::string& address : bad)
        EXPECT_FALSE(Device::Current().OpenAddress(address)) << address;
    EXPECT_EQ(RecordingDevice::Current().openedAddresses, good);
    EXPECT_EQ(log.Count("refused to open an address"), static_cast<int>(bad.size()));
}

TEST(DesktopDevice, KeepsItsIdInTheDataFolder)
{
    World world;
    DesktopDevice device({.playsWithoutNetwork = true});
    const std::string id = device.GetId();
    EXPECT_EQ(id.size(), 36u) << "the id is no GUID";
    EXPECT_EQ(DesktopDevice({}).GetId(), id);
    EXPECT_TRUE(device.IsNetworkReachable()); // always, as `playsWithoutNetwork` is set

    World other; // has another data folder, and so counts as another device
    EXPECT_NE(DesktopDevice({}).GetId(), id);
}

TEST(DesktopDevice, ReportsClicksOnNotifications)
{
    World world;
    // Pretends that the player clicks on the notification whose text, the fourth argument, is "clicked". The program
    // reports a click by printing "default".
    const ReplacedProgram program("notify-send", "[ \"$4\" = clicked ] && echo default || exit 0");
    DesktopDevice device({});
    std::string opened;
    for (const char* body : {"left alone", "clicked"})
        device.ScheduleNotification(
            {.title = "Tarnwick", .body = body, .whenOpened = [&opened, body] { opened += body; }});
    device.Step(); // shows both notifications
    StepUntilSet(world, opened);
    EXPECT_EQ(opened, "clicked");
}

TEST(DesktopDevice, ReportsWhetherThereIsAnEmailProgram)
{
    World world;
    // The first script succeeds only for the right address. The second one finds no e-mail program. In the third, the
    // e-mail program stays open until the test ends.
    for (const auto& [script, expected] :
         {std::pair("[ \"$1\" = 'mailto:?subject=Come%21&body=To%20the%20lake' ]", "opened"),
          {"exit 3", "none"},
          {"while [ -e \"$0\" ]; do sleep 0.1; done &", "opened"}}) {
        const ReplacedProgram program("xdg-open", script);
        std::string answer;
        DesktopDevice({}).Share("Come!", "To the lake", [&](bool shown) { answer = shown ? "opened" : "none"; });
        StepUntilSet(world, answer);
        EXPECT_EQ(answer, expected);
    }
}

TEST(DesktopDevice, GivesTheLocaleWithoutItsEncoding)
{
    World world;
    for (const auto& [value, locale] : {std::pair{"sv_SE.UTF-8", "sv_SE"}, {"de_DE@euro", "de_DE"}, {"C", "en_US"}}) {
        setenv("LC_ALL", value, 1);
        EXPECT_EQ(DesktopDevice({}).GetLocale(), locale);
    }
    unsetenv("LC_ALL");
}

TEST(PictureOrientation, IsReadFromJpegFilesAndDamagedOnesDoNoHarm)
{
    using namespace std::string_literals;
    // Returns the beginning of a JPEG file, with this orientation in its Exif data.
    const auto picture = [](char orientation, bool littleEndian) {
        const std::string exif =
            littleEndian ? "Exif\0\0II*\0\x08\0\0\0\x01\0\x12\x01\x03\0\x01\0\0\0"s + orientation + "\0\0\0"s
                         : "Exif\0\0MM\0*\0\0\0\x08\0\x01\x01\x12\0\x03\0\0\0\x01\0"s + orientation + "\0\0"s;
        return "\xFF\xD8\xFF\xE0\0\x04JF\xFF\xE1\0"s + static_cast<char>(exif.size() + 2) + exif + "\xFF\xDA"s;
    };
    const auto read = [](const std::string& file) { return ReadPictureOrientation(std::as_bytes(std::span(file))); };
    // What `ReadPictureOrientation` makes of the file's values from 0 to 9. Only 1 to 8 are valid: the others count as
    // upright, 0. The results from 4 on stand for mirrored pictures.
    const int expected[] = {0, 0, 4, 1, 5, 7, 2, 6, 3, 0};
    for (int value = 0; value < 10; ++value) {
        EXPECT_EQ(read(picture(static_cast<char>(value), /*littleEndian=*/true)), expected[value])
            << value << ", little endian";
        EXPECT_EQ(read(picture(static_cast<char>(value), /*littleEndian=*/false)), expected[value])
            << value << ", big endian";
    }
    const std::string whole = picture(6, /*littleEndian=*/true);
    for (size_t length = 0; length < whole.size(); ++length) // a file that is cut off anywhere must do no harm
        read(whole.substr(0, length));
    EXPECT_EQ(read("\x89PNG"), 0);
}
