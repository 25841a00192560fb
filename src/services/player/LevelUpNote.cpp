/*
 * Keeps a level in the preferences under a key for each player, with the key of earlier versions
 * as a fallback for reading.
 */
#include "services/player/LevelUpNote.h"

#include "platform/files/Preferences.h"
#include "services/player/UserMethods.h"

namespace {

constexpr const char* EarlierKey = "levelUp"; // earlier versions stored a 1 here, whoever the player was

} // namespace

LevelUpNote::LevelUpNote()
{
    const auto player = UserMethods::Player();
    // User 42 gets "levelUp42"; without a player, the key is "levelUp0".
    m_key = EarlierKey + std::to_string(player ? player->userId : 0);
}

void LevelUpNote::Write(int32_t level) const
{
    Preferences::Current().Set(m_key, level);
    Preferences::Current().Save();
}

void LevelUpNote::Forget() const
{
    Preferences::Current().Delete(m_key);
    // Otherwise `GetLevel` would fall back to the old note and still find a level.
    Preferences::Current().Delete(EarlierKey);
    Preferences::Current().Save();
}

int32_t LevelUpNote::GetLevel() const
{
    const Preferences& preferences = Preferences::Current();
    return static_cast<int32_t>(preferences.Get(m_key, preferences.Get(EarlierKey, 0)));
}
