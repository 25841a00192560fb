#pragma once

#include <cstdint>
#include <string>

// The level that a player has reached on this device, noted until they have put its popup away.
class LevelUpNote {
public:
    LevelUpNote(); // of who plays now

    void Write(int32_t level) const;
    void Forget() const;
    int32_t GetLevel() const; // 0 without a note

private:
    std::string m_key;
};
