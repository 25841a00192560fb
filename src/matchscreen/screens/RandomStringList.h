#pragma once

#include "platform/json/Record.h"

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// A list of hints, authored in assets/hints/NAME.json. They are shown at random or in turn; the next run of the game
// then goes on where this one ends.
class RandomStringList {
public:
    struct StringEntry {
        bool showOnceOnly = false;
        bool showInTournament = false; // also before matches of a tournament
        std::string str;               // the key of the hint's text, without "ui." before it
        FIELDS(StringEntry, showOnceOnly, showInTournament, str)
    };

    std::string listId; // names the list in the preferences
    std::vector<StringEntry> strings;
    FIELDS(RandomStringList, listId, strings)

    // Templates refer to a list as "hints:NAME".
    static constexpr std::string_view AssetPrefix = "hints";
    static std::shared_ptr<const RandomStringList> Load(std::string_view name);

    // Both functions return the `str` of the next hint, and count it as shown. After the last hint they begin again,
    // without those that are `showOnceOnly`. They return no value if no hint is left.
    std::optional<std::string> GetNextString() const { return GetNext(MatchKind::Usual); }
    std::optional<std::string> GetNextTournamentString() const { return GetNext(MatchKind::Tournament); }
    // Returns the `str` of a random hint, or "" if none is left. A hint that is `showOnceOnly` isn't picked again.
    std::string GetRandomString() const;

private:
    enum class MatchKind { Usual, Tournament };

    void Init();
    std::optional<std::string> GetNext(MatchKind kind) const;
    // Returns how often the string was used before.
    int64_t CountUse(const StringEntry& entry) const;
    std::string GetUseCountKey(const StringEntry& entry) const;

    mutable std::vector<const StringEntry*> m_availableStrings; // for random picks
};
