#pragma once

#include <cstdint>
#include <span>

namespace Solver {

// Masks with a bit for each letter that a word contains. A word can only be played if the line and the hand together
// have all its letters.
class WordMaskUtil {
public:
    static int64_t CreateMask(uint8_t letter)
    {
        // For a byte that is no letter, `& 63` keeps the shift valid.
        return static_cast<int64_t>(uint64_t(1) << (GetBitShift(letter) & 63));
    }

    static int64_t CreateMaskFromByteArray(std::span<const uint8_t> letters)
    {
        int64_t mask = 0;
        for (const uint8_t letter : letters)
            mask |= CreateMask(letter);
        return mask;
    }

    // Å, Ñ and Ü share a bit, since no language has two of them.
    static int GetBitShift(uint8_t letter)
    {
        switch (letter) {
        case 0xC5: // Å
        case 0xD1: // Ñ
        case 0xDC: // Ü
            return 26;
        case 0xC4: // Ä
            return 27;
        case 0xD6: // Ö
            return 28;
        default:
            return letter - 'A';
        }
    }
};

} // namespace Solver
