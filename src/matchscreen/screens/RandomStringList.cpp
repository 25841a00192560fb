/*
 * Hands out strings in two ways: GetNext walks through the list in turn, while GetRandomString
 * draws from m_availableStrings, which Load fills through Init. The position of the walk and the
 * use counts live in Preferences under keys that contain listId, so lists with different ids are
 * counted apart.
 */
#include "matchscreen/screens/RandomStringList.h"

#include "platform/files/AuthoredRecord.h"
#include "platform/files/Preferences.h"
#include "platform/objects/Random.h"

std::shared_ptr<const RandomStringList> RandomStringList::Load(std::string_view name)
{
    const auto list = LoadAuthored<RandomStringList>("hints/" + std::string(name) + ".json");
    if (list) list->Init();
    return list;
}

void RandomStringList::Init()
{
    // Stores pointers to the elements of `strings`, so that vector must not grow or shrink
    // afterwards.
    for (const StringEntry& entry : strings)
        if (!entry.showOnceOnly || Preferences::Current().Get(GetUseCountKey(entry), 0) < 1)
            m_availableStrings.push_back(&entry);
}

std::string RandomStringList::GetUseCountKey(const StringEntry& entry) const
{
    return "RandomStringList." + listId + "." + entry.str;
}

int64_t RandomStringList::CountUse(const StringEntry& entry) const
{
    const std::string key = GetUseCountKey(entry);
    const int64_t before = Preferences::Current().Get(key, 0);
    Preferences::Current().Set(key, before + 1);
    return before;
}

// Tournaments and other matches share the index of the next string. Strings that are skipped count as used.
std::optional<std::string> RandomStringList::GetNext(MatchKind kind) const
{
    const std::string indexKey = "RandomStringList#NextIndex." + listId;
    // With 3 strings and a stored index of 4, 4 % 3 = 1 picks the second string, and 5 is stored.
    // The loop makes one round at most, and an empty list never reaches the modulo.
    for (size_t attempt = 0; attempt < strings.size(); ++attempt) {
        const int64_t index = Preferences::Current().Get(indexKey, 0);
        Preferences::Current().Set(indexKey, index + 1);
        const StringEntry& entry = strings[static_cast<size_t>(index) % strings.size()];
        const bool isNew = CountUse(entry) == 0;
        if ((isNew || !entry.showOnceOnly) && (entry.showInTournament || kind != MatchKind::Tournament))
            return entry.str;
    }
    return {};
}

std::string RandomStringList::GetRandomString() const
{
    if (m_availableStrings.empty()) return {};
    const int32_t index = Random::Range(0, static_cast<int32_t>(m_availableStrings.size()));
    const StringEntry& entry = *m_availableStrings[static_cast<size_t>(index)];
    if (entry.showOnceOnly) {
        CountUse(entry);
        // `entry` refers to an element of `strings`, not of this vector, so it can still be read
        // after the erase.
        m_availableStrings.erase(m_availableStrings.begin() + index);
    }
    return entry.str;
}
