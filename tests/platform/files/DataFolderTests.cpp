#include "platform/files/DataFolder.h"
#include "platform/files/Preferences.h"

#include <gtest/gtest.h>

#include <fstream>

namespace {

class DataFolderTest : public testing::Test {
protected:
    ~DataFolderTest() override { std::filesystem::remove_all(m_path); }

    const std::filesystem::path m_path =
        std::filesystem::temp_directory_path() / ("tarnwick-data-" + std::to_string(getpid()));
};

} // namespace

TEST_F(DataFolderTest, KeepsItsFilesToItself)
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

TEST_F(DataFolderTest, PreferencesComeBack)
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
    EXPECT_EQ(preferences.Get("count", "text"), "text");
    EXPECT_FALSE(preferences.Has("gone"));
}
