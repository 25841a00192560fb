#pragma once

#include <cstdint>

// A letter tile of a match. The tile on the screen, the bag and the match's state share this object, so that all see a
// changed score.
struct Tile {
    // Larger ids from outside are refused; no real match reaches them.
    static constexpr int32_t LargestId = 1'000'000;
    static constexpr int32_t Never = -1;

    Tile() = default;
    Tile(char16_t letter, int32_t score, int32_t id, int64_t owner)
        : m_id(id), m_letter(letter), m_score(score), m_owner(owner)
    {
    }

    int32_t m_id = 0; // -1 while the tile bag still has to give the tile an id
    char16_t m_letter = 0;
    int32_t m_score = 0;
    int64_t m_owner = 0;        // user id; 0 while nobody owns it
    int32_t m_blockedUntil = 0; // if a booster has locked it, the first turn in which it can be played again
    // The turn at whose beginning the tile is discarded, unless it has been played. 0 if a received state doesn't say.
    int32_t m_burnsAt = Never;
};
