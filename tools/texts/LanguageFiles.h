#pragma once

#include "platform/json/JsonValue.h"
#include "platform/json/JsonWriter.h"

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <map>
#include <set>
#include <string>
#include <vector>

// Joins the authored texts, one file a room and language (sv/match.json: {"match.your_turn": "Din tur"}), into the one
// file a language that the game reads: {"match": [{"key": "match.your_turn", "value": "Din tur"}]}.
struct LanguageFiles {
    std::map<std::string, std::string> files; // JSON by language
    std::vector<std::string> faults; // keys that a language lacks, keys that stand twice, files that aren't JSON

    explicit LanguageFiles(const std::filesystem::path& folder)
    {
        std::map<std::string, std::map<std::string, std::string>> rooms; // of each language: the file of each key
        for (const auto& language : std::filesystem::directory_iterator(folder))
            if (language.is_directory()) Join(language.path(), rooms[language.path().filename()]);

        std::map<std::string, std::string> all;
        for (const auto& [language, keys] : rooms)
            all.insert(keys.begin(), keys.end());
        for (const auto& [language, keys] : rooms)
            for (const auto& [key, room] : all)
                if (!keys.contains(key)) faults.push_back(language + "/" + room + " lacks the text \"" + key + "\"");
    }

private:
    void Join(const std::filesystem::path& folder, std::map<std::string, std::string>& rooms)
    {
        std::set<std::filesystem::path> sorted;
        for (const auto& file : std::filesystem::directory_iterator(folder))
            if (file.path().extension() == ".json") sorted.insert(file.path());

        const std::string language = folder.filename();
        JsonWriter json;
        json.BeginObject();
        for (const auto& file : sorted) {
            const std::string room = file.filename();
            std::ifstream stream(file);
            std::string error;
            const auto texts = JsonValue::Parse(std::string(std::istreambuf_iterator(stream), {}), &error);
            if (!texts) {
                faults.push_back(language + "/" + room + ": " + error);
                continue;
            }
            json.Name(file.stem().string()).BeginArray();
            for (size_t i = 0; i < texts->Size(); ++i) {
                const std::string key(texts->Name(i));
                if (const auto [other, isNew] = rooms.emplace(key, room); !isNew)
                    faults.push_back(language + "/" + room + ": \"" + key + "\" stands in " + other->second + " too");
                if (!(*texts)[i].IsText()) faults.push_back(language + "/" + room + ": \"" + key + "\" is no text");
                json.BeginObject().Name("key").Text(key).Name("value").Text(Clean((*texts)[i].AsText())).EndObject();
            }
            json.EndArray();
        }
        json.EndObject();
        files[language] = json.Take();
    }

    // Real line ends and straight apostrophes, whatever the author's editor made of them.
    static std::string Clean(std::string_view text)
    {
        std::string clean(text);
        for (const auto& [from, to] : {std::pair("\\n", "\n"), std::pair("\u2018", "'"), std::pair("\u2019", "'")})
            for (size_t at = 0; (at = clean.find(from, at)) != std::string::npos; ++at)
                clean.replace(at, std::string_view(from).size(), to);
        return clean;
    }
};
