#pragma once

#include <cstdint>
#include <string>

// The level whose popup a player is still owed on this device.
class LevelUpNote {
public:
    LevelUpNote(); // of who plays now

    void Write(int32_t level) const;
    void Forget() const;
    int32_t GetLevel() const; // 0 without a note

private:
    std::string m_key;
};
