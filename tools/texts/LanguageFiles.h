#pragma once

#include "platform/json/JsonValue.h"
#include "platform/json/JsonWriter.h"
#include "tools/texts/TextRules.h"

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <map>
#include <set>
#include <string>
#include <vector>

// Joins the authored texts of each language into the one file that the game reads. Each room has an authored file for
// each language, such as sv/match.json: {"match.your_turn": "Din tur"}. The joined file has the form
// {"match": [{"key": "match.your_turn", "value": "Din tur"}]}.
struct LanguageFiles {
    std::map<std::string, std::string> files; // JSON by language
    // Messages about texts that one language has and another lacks. They don't stop the build, so that a text can be
    // tried in one language first.
    std::vector<std::string> untranslated;
    // Messages that stop the build: about missing placeholders such as {0}, keys that exist twice, files that aren't
    // JSON, and texts that break the rules.
    std::vector<std::string> faults;

    explicit LanguageFiles(const std::filesystem::path& folder) : m_rules(Read(folder / "rules.json"))
    {
        std::map<std::string, Texts> languages;
        for (const auto& language : std::filesystem::directory_iterator(folder))
            if (language.is_directory()) Join(language.path(), languages[language.path().filename()]);

        for (const auto& [language, texts] : languages)
            for (const auto& [other, otherTexts] : languages)
                if (language != other) Compare(language, texts, otherTexts);
        for (std::vector<std::string>* list : {&untranslated, &faults}) {
            std::ranges::sort(*list);
            list->erase(std::ranges::unique(*list).begin(), list->end());
        }
    }

private:
    struct Text {
        std::string fileName, text;
    };
    using Texts = std::map<std::string, Text>; // by key

    // Reports what the texts of this language lack, compared with those of another.
    void Compare(const std::string& language, const Texts& texts, const Texts& others)
    {
        for (const auto& [key, other] : others) {
            const auto own = texts.find(key);
            if (own == texts.end()) {
                untranslated.push_back(language + "/" + other.fileName + " lacks the text \"" + key + "\"");
                continue;
            }
            for (const char* placeholder : {"{0", "{1", "{2", "{3"})
                if (other.text.find(placeholder) != std::string::npos &&
                    own->second.text.find(placeholder) == std::string::npos)
                    faults.push_back(language + "/" + own->second.fileName + ": \"" + key + "\" lacks the " +
                                     placeholder + "} that other languages have");
        }
    }

    // Joins the files in the folder of a language into `files`, adds their texts to `all`, and reports their faults.
    void Join(const std::filesystem::path& folder, Texts& all)
    {
        std::set<std::filesystem::path> sorted;
        for (const auto& file : std::filesystem::directory_iterator(folder))
            if (file.path().extension() == ".json") sorted.insert(file.path());

        const std::string language = folder.filename();
        JsonWriter json;
        json.BeginObject();
        for (const auto& file : sorted) {
            const std::string fileName = file.filename();
            const JsonValue texts = Read(file);
            json.Name(file.stem().string()).BeginArray();
            for (size_t i = 0; i < texts.Size(); ++i) {
                const std::string key(texts.Name(i));
                const std::string text = Clean(texts[i].AsText());
                if (const auto [other, isNew] = all.emplace(key, Text{fileName, text}); !isNew)
                    faults.push_back(language + "/" + fileName + ": \"" + key + "\" is in " + other->second.fileName +
                                     ", too");
                if (!texts[i].IsText())
                    faults.push_back(language + "/" + fileName + ": \"" + key + "\" has a value that isn't a text");
                for (const std::string& fault : m_rules.FaultsOf(language, key, text))
                    faults.push_back(language + "/" + fileName + ": \"" + key + "\" " + fault);
                json.BeginObject().Name("key").Text(key).Name("value").Text(text).EndObject();
            }
            json.EndArray();
        }
        json.EndObject();
        files[language] = json.Take();
    }

    // Returns null if there is no such file, or if it isn't JSON, which is a fault.
    JsonValue Read(const std::filesystem::path& file)
    {
        std::ifstream stream(file);
        if (!stream) return {};
        std::string error;
        auto json = JsonValue::Parse(std::string(std::istreambuf_iterator(stream), {}), &error);
        if (!json)
            faults.push_back(file.parent_path().filename().string() + "/" + file.filename().string() + ": " + error);
        return json.value_or(JsonValue());
    }

    // Turns a written \n into a line end, and curly apostrophes into straight ones. Replaces the spaces before signs
    // and inside quotation marks by narrow ones at which no line breaks.
    static std::string Clean(std::string_view text)
    {
        constexpr std::pair<std::string_view, std::string_view> Replacements[] = {
            {"\\n", "\n"},     {"\u2018", "'"},   {"\u2019", "'"},   {" !", "\u202F!"}, {" ?", "\u202F?"},
            {" :", "\u202F:"}, {" ;", "\u202F;"}, {" …", "\u202F…"}, {"« ", "«\u202F"}, {" »", "\u202F»"}};
        std::string clean(text);
        for (const auto& [from, to] : Replacements)
            for (size_t at = 0; (at = clean.find(from, at)) != std::string::npos; at += to.size())
                clean.replace(at, from.size(), to);
        return clean;
    }

    TextRules m_rules;
};
