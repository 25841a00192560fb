#pragma once

#include "platform/json/JsonValue.h"
#include "platform/text/Text.h"

#include <fnmatch.h>
#include <unicode/regex.h>

#include <algorithm>
#include <string>
#include <string_view>
#include <vector>

// Checks texts against assets/texts/rules.json. The file has two kinds of rules. Each place on the screen holds lines
// of a certain length: "keys" says which texts are shown there. Each replaced word is a regular expression, which
// matches from the beginning of a word, with the word to use instead:
//     {"places": [{"place": "a button", "holds": 16, "keys": ["*.button.title"]}],
//      "replaced": {"es": {"potenciador": "carta"}}}
class TextRules {
public:
    explicit TextRules(JsonValue rules) : m_rules(std::move(rules)) {}

    // Says what is wrong with a text, and how to mend it.
    std::vector<std::string> FaultsOf(std::string_view language, const std::string& key, std::string_view text) const
    {
        std::vector<std::string> faults;
        const JsonValue replaced = m_rules["replaced"][language];
        for (size_t i = 0; i < replaced.Size(); ++i)
            if (const std::string word = Find(replaced.Name(i), text); !word.empty())
                faults.push_back("says \"" + word + "\": the game's word is \"" + std::string(replaced[i].AsText()) +
                                 "\"");

        if (const JsonValue place = PlaceOf(key); place.Exists()) {
            // Counts each placeholder as a number of two digits.
            const int64_t length = LongestLine(FillText(text, {"10", "10", "10", "10"}));
            const int64_t limit = place["holds"].AsInteger();
            if (length > limit)
                faults.push_back("has " + std::to_string(length) + " characters in a line, and " +
                                 std::string(place["place"].AsText()) + " holds " + std::to_string(limit) +
                                 ": shorten it, or name its right place in assets/texts/rules.json");
        }
        return faults;
    }

private:
    // Returns the first place whose keys include this one.
    JsonValue PlaceOf(const std::string& key) const
    {
        const JsonValue places = m_rules["places"];
        for (size_t i = 0; i < places.Size(); ++i)
            for (size_t j = 0; j < places[i]["keys"].Size(); ++j)
                if (fnmatch(std::string(places[i]["keys"][j].AsText()).c_str(), key.c_str(), 0) == 0) return places[i];
        return {};
    }

    // Returns what the text has for the replaced word, a regular expression. Returns "" if the text doesn't have it.
    static std::string Find(std::string_view replacedWord, std::string_view text)
    {
        UErrorCode error = U_ZERO_ERROR;
        const auto pattern = icu::UnicodeString::fromUTF8("\\b(?:" + std::string(replacedWord) + ")");
        const auto input = icu::UnicodeString::fromUTF8(std::string(text));
        icu::RegexMatcher matcher(pattern, input, UREGEX_CASE_INSENSITIVE, error);
        std::string found;
        return matcher.find() ? matcher.group(error).toUTF8String(found) : found;
    }

    // Returns the number of characters in the longest line.
    static int64_t LongestLine(std::string_view text)
    {
        size_t longest = 0;
        for (size_t start = 0; start <= text.size();) {
            const size_t end = std::min(text.find('\n', start), text.size());
            longest = std::max(longest, CountCharacters(text.substr(start, end - start)));
            start = end + 1;
        }
        return static_cast<int64_t>(longest);
    }

    JsonValue m_rules;
};
