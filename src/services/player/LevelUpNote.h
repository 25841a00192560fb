#pragma once

#include <cstdint>
#include <string>

// Remembers the player's new level on this device until its popup has been shown.
class LevelUpNote {
public:
    LevelUpNote(); // for the current player

    void Write(int32_t level) const;
    void Forget() const;
    int32_t GetLevel() const; // 0 if there is no note

private:
    std::string m_key;
};
