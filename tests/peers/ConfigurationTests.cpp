#include "peers/backend/Configuration.h"
#include "platform/files/Resources.h"
#include "platform/log/Log.h"
#include "platform/objects/World.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

// A misspelt member of a settings file is ignored, and the default counts: matches would give no coins, for instance.
TEST(Configuration, LogsEveryMisspeltMember)
{
    const World world;
    const std::filesystem::path authored = Resources::Folder(), changed = world.DataFolder();
    const auto read = [] {
        const Log::Capture log;
        const Configuration configuration(/*year=*/2027);
        std::string faults;
        for (const std::string& line : log.Lines())
            if (!line.starts_with("Converted ")) faults += line + '\n'; // tournaments log each date that they read
        return faults;
    };
    EXPECT_EQ(read(), "");

    // Reads the settings again and again, each time with a misspelt member in another object of one file.
    std::filesystem::create_directory(changed / "backend");
    std::filesystem::create_directory_symlink(authored / "helpdesk", changed / "helpdesk"); // read with the settings
    for (const std::filesystem::path& path : Resources::List("backend", ".json")) {
        const std::string text(Resources::Load(path.string())->Text());
        for (size_t at = text.find('{'); at != text.npos; at = text.find('{', at + 1)) {
            if (text[text.find_first_not_of(" \n", at + 1)] != '"') continue; // a placeholder in a text
            std::ofstream(changed / path) << std::string(text).insert(at + 1, R"("misspelt": 1, )");
            Resources::SetFolder(changed);
            EXPECT_NE(read().find("misspelt"), std::string::npos) << path << ": " << text.substr(at, 60);
            Resources::SetFolder(authored);
        }
        std::filesystem::remove(changed / path);
    }
}
