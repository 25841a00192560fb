#include "services/player/LevelUpNote.h"

#include "platform/files/Preferences.h"
#include "services/player/UserMethods.h"

LevelUpNote::LevelUpNote()
{
    const auto player = UserMethods::Player();
    m_key = "levelUp" + std::to_string(player ? player->userId : 0);
}

void LevelUpNote::Write(int32_t level) const
{
    Preferences::Current().Set(m_key, level);
    Preferences::Current().Save();
}

void LevelUpNote::Forget() const
{
    Preferences::Current().Delete(m_key);
    Preferences::Current().Save();
}

int32_t LevelUpNote::GetLevel() const { return static_cast<int32_t>(Preferences::Current().Get(m_key, 0)); }
