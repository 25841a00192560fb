#pragma once

#include "platform/files/Resources.h"
#include "platform/objects/SceneObject.h"
#include "platform/objects/Scenes.h"
#include "platform/objects/Template.h"
#include "platform/text/Guid.h"

#include <gtest/gtest.h>

#include <fstream>
#include <initializer_list>
#include <string>
#include <string_view>
#include <utility>

// Replaces the game's templates, clips and scenes with those of a test. Art, texts and other resources stay the game's.
// Declare the files before the world, which reads them:
//
//     AuthoredFiles files{{"templates/row.json", R"({"children": [{"name": "text"}]})"}};
//     World world;
class AuthoredFiles {
public:
    AuthoredFiles(std::initializer_list<std::pair<std::string, std::string_view>> files = {})
    {
        for (const auto& entry : std::filesystem::directory_iterator(m_gameFolder))
            if (const std::string name = entry.path().filename(); !IsReplaced(name)) {
                std::filesystem::create_directories(m_folder);
                std::filesystem::create_symlink(std::filesystem::canonical(entry.path()), m_folder / name);
            }
        Resources::SetFolder(m_folder);
        for (const auto& [path, text] : files)
            Write(path, text);
    }
    ~AuthoredFiles()
    {
        Resources::SetFolder(m_gameFolder);
        std::filesystem::remove_all(m_folder);
    }

    void Write(const std::string& path, std::string_view text) const
    {
        std::filesystem::create_directories((m_folder / path).parent_path());
        std::ofstream(m_folder / path) << text;
    }
    // Makes an object from the template, and expects that no template has a fault.
    static SceneObject& Make(std::string_view name)
    {
        SceneObject& object = SceneObject::Instantiate(name);
        EXPECT_EQ(Template::Faults(), std::vector<std::string>{});
        return object;
    }

private:
    static bool IsReplaced(std::string_view name) { return name == "templates" || name == "clips" || name == "scenes"; }

    std::filesystem::path m_gameFolder = std::filesystem::absolute(Resources::Folder());
    std::filesystem::path m_folder = std::filesystem::temp_directory_path() / NewGuid();
};
