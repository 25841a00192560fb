#include "platform/files/DataFolder.h"
#include "platform/files/Preferences.h"

#include <gtest/gtest.h>
#include <sys/stat.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <fstream>
#include <thread>

namespace {

class DataFolderTest : public testing::Test {
protected:
    ~DataFolderTest() override { std::filesystem::remove_all(m_path); }

    const std::filesystem::path m_path =
        std::filesystem::temp_directory_path() / ("tarnwick-data-" + std::to_string(getpid()));
};

} // namespace

TEST_F(DataFolderTest, ReadsAndWritesOnlyWithinTheFolder)
{
    const DataFolder folder(m_path / "made" / "first");
    const std::string bytes("\0\r\n\xff", 4);
    EXPECT_TRUE(folder.Write("b", bytes));
    EXPECT_TRUE(folder.Write("a", "old and longer"));
    EXPECT_TRUE(folder.Write("a", "new"));
    EXPECT_EQ(folder.List(), (std::vector<std::string>{"a", "b"}));
    EXPECT_EQ(folder.Read("a"), "new");
    EXPECT_EQ(folder.Read("b"), bytes);
    EXPECT_TRUE(folder.Delete("a"));
    EXPECT_FALSE(folder.Delete("a"));
    EXPECT_FALSE(folder.Read("a"));

    std::ofstream(m_path / "made" / "outside") << "x";
    for (const std::string name : {"../outside", "/etc/hostname", "..", ".", "", "x/../b"}) {
        EXPECT_FALSE(folder.Read(name)) << name;
        EXPECT_FALSE(folder.Write(name, "y")) << name;
        EXPECT_FALSE(folder.Delete(name)) << name;
    }
}

TEST_F(DataFolderTest, AKilledWriteLeavesTheWholeOldFileOrTheWholeNewOne)
{
    const DataFolder folder(m_path);
    const auto makeContent = [](char letter) {
        const size_t length = 300'000 + letter; // another one for each letter
        return std::string(length, letter);
    };
    folder.Write("file", makeContent('a'));
    for (int round = 0; round < 25; ++round) {
        const pid_t writer = fork();
        if (writer == 0) {
            for (char letter = 'b';; letter = letter == 'z' ? 'a' : static_cast<char>(letter + 1))
                folder.Write("file", makeContent(letter),
                             round % 2 == 0 ? DataFolder::Flush::Now : DataFolder::Flush::Later);
        }
        usleep(500 + 331 * round); // microseconds; each round kills the writer at another moment
        kill(writer, SIGKILL);
        waitpid(writer, nullptr, 0);
        const std::string bytes = *folder.Read("file");
        EXPECT_TRUE(bytes == makeContent(bytes[0])) << "the file is incomplete, or a mixture of two writes";
    }
    EXPECT_EQ(folder.List(), std::vector<std::string>{"file"});
}

TEST_F(DataFolderTest, AFileWriterKeepsFilesThatCannotBeWrittenYet)
{
    for (const bool hasThread : {false, true}) {
        const std::filesystem::path path = m_path / (hasThread ? "with thread" : "without");
        const DataFolder folder(path);
        {
            FileWriter writer(folder, hasThread);
            const auto waitUntilIdle = [&](bool shouldBeStuck) {
                const auto isIdle = [&] { return !writer.IsBusy() && writer.IsStuck() == shouldBeStuck; };
                for (int i = 0; i < 2000 && !isIdle(); ++i)
                    usleep(1000);
                return isIdle();
            };
            const auto writesAll = [&] { return waitUntilIdle(false); };
            const auto getsStuck = [&] { return waitUntilIdle(true); };
            writer.Write("a", "old");
            ASSERT_TRUE(writesAll());
            std::filesystem::remove_all(path / ".unfinished"); // without this folder no file can be written
            writer.Write("a", "older");
            writer.Write("a", "new");
            writer.Write("b", "gone");
            ASSERT_TRUE(getsStuck());
            EXPECT_EQ(folder.Read("a"), "old");
            EXPECT_TRUE(writer.Delete("b")); // the file doesn't exist yet, but its write was waiting
            std::filesystem::create_directory(path / ".unfinished");
            writer.RetryWrites();
            ASSERT_TRUE(writesAll());
            EXPECT_EQ(folder.Read("a"), "new");
            writer.Write("c", "last"); // the destructor waits until this is written
        }
        EXPECT_EQ(folder.List(), (std::vector<std::string>{"a", "c"}));
    }
}

// The first write of "z" is slow, and fails. The writer then writes "z" again, even if it is being destroyed meanwhile,
// as when the game closes. In one of the two cases "z" is deleted during the first write.
//
// The write is slow because it goes to a pipe, in the place of the unfinished file. It fails because a pipe can't be
// flushed to the disk. The writer then deletes the pipe.
TEST_F(DataFolderTest, AFileWriterLosesNoFileWhenAWriteFails)
{
    for (const bool isDeleted : {false, true}) {
        const DataFolder folder(m_path / (isDeleted ? "deleted" : "kept"));
        const std::filesystem::path slow = folder.Path() / ".unfinished" / "z";
        ASSERT_EQ(mkfifo(slow.c_str(), 0600), 0);
        std::ifstream pipe;
        std::jthread disk;
        {
            FileWriter writer(folder, /*hasThread=*/true);
            writer.Write("z", std::string(1 << 20, 'z'));
            pipe.open(slow); // waits until the writer has opened the pipe, too
            disk = std::jthread([&] {
                usleep(50'000); // so that the rest of the test happens during the write
                pipe.ignore(1 << 20);
            });
            writer.Write("a", "last");
            if (isDeleted) writer.Delete("z");
        }
        EXPECT_EQ(folder.List(), isDeleted ? std::vector<std::string>{"a"} : (std::vector<std::string>{"a", "z"}));
    }
}

TEST_F(DataFolderTest, PreferencesAreSavedAndReadAgain)
{
    {
        Preferences preferences{DataFolder(m_path)};
        preferences.Set("name", "Ada");
        preferences.Set("count", 1LL << 40);
        preferences.Set("gone", 0);
        preferences.Delete("gone");
    }
    Preferences preferences{DataFolder(m_path)};
    EXPECT_EQ(preferences.Get("name", ""), "Ada");
    EXPECT_EQ(preferences.Get("count", 0), 1LL << 40);
    EXPECT_EQ(preferences.Get("count", "fallback"), "fallback") << "a number was returned as a text";
    EXPECT_FALSE(preferences.Has("gone"));
}
