#pragma once

#include "words/LetterSet.h"
#include "words/Tile.h"

#include <array>
#include <bit>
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

    // What is left of the hand while a word grows.
    struct Rest {
        Tiles tiles = 0;
        LetterSet letters;
    };

    // The letters that can follow on a beginning.
    struct Beginning {
        uint32_t list = 0;        // in the letter graph
        uint32_t wordsBefore = 0; // the words that come earlier in the list of words than all with this beginning
        Rest rest;
        uint32_t shorter = 0; // the beginning without its last letter
        uint8_t tile = 0;     // of its last letter
    };

    explicit HandTiles(std::span<const std::shared_ptr<Tile>> hand);

    // Before the first question for them.
    void FindBeginnings(const LetterGraph& graph);

    const Tile& operator[](size_t index) const { return m_tiles[index]; }
    const Rest& All() const { return m_all; }
    // The first tile with that letter, which is then no longer left.
    uint8_t Take(Rest& rest, LetterSet letter) const
    {
        const Tiles tiles = m_withLetter[static_cast<size_t>(letter.Index())] & rest.tiles;
        rest.tiles &= ~(tiles & -tiles);
        if (std::has_single_bit(tiles)) rest.letters.Remove(letter);
        return static_cast<uint8_t>(std::countr_zero(tiles));
    }

    // Calls `take(beginning, length)` with those of at most that many letters that one of the letters can follow, from
    // the hand or on the board.
    template <class Take>
    void ForEachBeginning(int longest, LetterSet letters, bool areOnBoard, Take take) const
    {
        const std::vector<LetterSet>& next = areOnBoard ? m_next : m_nextOfHand;
        uint32_t index = 0;
        for (int length = 0; length <= longest && length < static_cast<int>(m_ends.size()); ++length)
            for (; index < m_ends[length]; ++index)
                if (!(next[index] & letters).IsEmpty()) take(m_beginnings[index], length);
    }
    const Beginning& GetBeginning(uint32_t index) const { return m_beginnings[index]; }

private:
    void AddLongerBeginnings(uint32_t index, const LetterGraph& graph);

    std::vector<Tile> m_tiles; // copies: the game may change a tile's score while a search runs
    std::array<Tiles, 32> m_withLetter = {};
    Rest m_all;
    std::vector<Beginning> m_beginnings; // the shorter ones first
    std::vector<uint32_t> m_ends;        // where each length ends
    std::vector<LetterSet> m_next;       // the letters that can follow on each beginning
    std::vector<LetterSet> m_nextOfHand; // those of them that are left
};

} // namespace Solver
