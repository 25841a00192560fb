#pragma once

#include <array>
#include <bit>
#include <cstdint>
#include <string_view>

// Some letters, as bits in the order that every letter graph uses. Iterating over a set gives each of its letters as a
// set of its own:
//
//     for (const LetterSet letter : graph.LettersAfter(node) & hand.Letters())
class LetterSet {
public:
    constexpr LetterSet() = default;
    // The set is empty if no language has the letter.
    explicit LetterSet(uint8_t letter) : m_bits(Bits[letter]) {}

    constexpr bool IsEmpty() const { return m_bits == 0; }
    // The position of the letter, for a set that holds a single one.
    int Index() const { return std::countr_zero(m_bits); }
    // Returns how many letters of this set come before a single letter.
    int CountBefore(LetterSet letter) const { return std::popcount(m_bits & (letter.m_bits - 1)); }

    void Add(LetterSet letters) { m_bits |= letters.m_bits; }
    void Remove(LetterSet letters) { m_bits &= ~letters.m_bits; }
    friend LetterSet operator&(LetterSet a, LetterSet b) { return LetterSet(Raw{a.m_bits & b.m_bits}); }

    struct Iterator {
        uint32_t left;
        LetterSet operator*() const { return LetterSet(Raw{left & -left}); }
        void operator++() { left &= left - 1; } // removes the lowest bit
        bool operator!=(const Iterator& other) const { return left != other.left; }
    };
    Iterator begin() const { return {m_bits}; }
    Iterator end() const { return {0}; }

private:
    struct Raw {
        uint32_t bits;
    };
    explicit LetterSet(Raw raw) : m_bits(raw.bits) {}

    static constexpr std::array<uint32_t, 256> Bits = [] {
        std::array<uint32_t, 256> bits{};
        uint32_t bit = 1;
        // The bytes behind Z are Ä, Å, Ñ, Ö and Ü in ISO-8859-1.
        for (const char letter : std::string_view("ABCDEFGHIJKLMNOPQRSTUVWXYZ\xC4\xC5\xD1\xD6\xDC")) {
            bits[static_cast<uint8_t>(letter)] = bit;
            bit <<= 1;
        }
        return bits;
    }();

    uint32_t m_bits = 0;
};
