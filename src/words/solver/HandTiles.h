#pragma once

#include "words/Tile.h"

#include <array>
#include <cstddef>
#include <cstdint>
#include <memory>
#include <span>
#include <vector>

class LetterGraph;

namespace Solver {

// Some tiles of a hand, a bit each, in the hand's order.
using Tiles = uint32_t;

// The tiles that a search may place, and every way to begin a word with them alone.
class HandTiles {
public:
    static constexpr size_t LargestHand = 32;

    // The letters that can follow on a beginning.
    struct Beginning {
        uint32_t list = 0;        // in the letter graph
        uint32_t wordsBefore = 0; // the words that come earlier in the list of words than all with this beginning
        Tiles free = 0;           // the tiles left
        uint32_t shorter = 0;     // the beginning without its last letter
        uint8_t tile = 0;         // of its last letter
    };

    explicit HandTiles(std::span<const std::shared_ptr<Tile>> hand);

    // Before the first question for them.
    void FindBeginnings(const LetterGraph& graph);

    const Tile& operator[](size_t index) const { return m_tiles[index]; }
    Tiles All() const { return m_all; }
    Tiles WithLetter(uint8_t letter) const { return m_withLetter[letter]; }

    // Calls `take(beginning, length)` with those of at most that many letters that one of the tiles can follow, or a
    // letter on the board.
    template <class Take>
    void ForEachBeginning(int longest, Tiles next, Take take) const
    {
        ForEachBeginning(longest, m_nextTiles, next, take);
    }
    template <class Take>
    void ForEachBeginning(int longest, uint8_t next, Take take) const
    {
        ForEachBeginning(longest, m_nextLetters, LetterBit(next), take);
    }
    const Beginning& GetBeginning(uint32_t index) const { return m_beginnings[index]; }

private:
    // Letters may share a bit: it only saves looking at most beginnings.
    static uint32_t LetterBit(uint8_t letter) { return uint32_t(1) << (letter & 31); }

    void AddLongerBeginnings(uint32_t index, const LetterGraph& graph);

    template <class Take>
    void ForEachBeginning(int longest, const std::vector<uint32_t>& masks, uint32_t wanted, Take take) const
    {
        uint32_t index = 0;
        for (int length = 0; length <= longest && length < static_cast<int>(m_ends.size()); ++length)
            for (; index < m_ends[length]; ++index)
                if (masks[index] & wanted) take(m_beginnings[index], length);
    }

    std::vector<Tile> m_tiles; // copies: the game may change a tile's score while a search runs
    std::array<Tiles, 256> m_withLetter = {};
    Tiles m_all = 0;
    std::vector<Beginning> m_beginnings; // the shorter ones first
    std::vector<uint32_t> m_ends;        // where each length ends
    std::vector<Tiles> m_nextTiles;      // of each beginning
    std::vector<uint32_t> m_nextLetters;
};

} // namespace Solver
