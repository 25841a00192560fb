#pragma once

#include "platform/json/Record.h"

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// Hints that are handed out in turn, across runs of the game. Authored in assets/hints/NAME.json; the text of one has
// the key "ui." + its string.
class RandomStringList {
public:
    struct StringEntry {
        bool showOnceOnly = false;
        bool showInTournament = false; // fits there too
        std::string str;
        FIELDS(StringEntry, showOnceOnly, showInTournament, str)
    };

    std::string listId; // its place in the preferences
    std::vector<StringEntry> strings;
    FIELDS(RandomStringList, listId, strings)

    // In templates "hints:pregame".
    static constexpr std::string_view AssetPrefix = "hints";
    static std::shared_ptr<const RandomStringList> Load(std::string_view name);

    // None when there is nothing left to show.
    std::optional<std::string> GetNextString() const { return GetNext(false); }
    std::optional<std::string> GetNextTournamentString() const { return GetNext(true); }
    std::string GetRandomString() const;

private:
    void Init();
    std::optional<std::string> GetNext(bool forTournament) const;
    // Returns how often it was visited before.
    int64_t CountVisit(const StringEntry& entry) const;
    std::string KeyOf(const StringEntry& entry) const;

    mutable std::vector<const StringEntry*> m_availableStrings; // for random picks
};
