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

namespace Solver {

// A set of tiles of a hand: one bit for each tile, in the hand's order.
using Tiles = uint32_t;

// The tiles that a search may place.
class HandTiles {
public:
    static constexpr size_t LargestHand = 32; // further tiles are ignored

    // The tiles of the hand that aren't used yet while a word is built.
    struct Rest {
        Tiles tiles = 0;
        LetterSet letters;
    };

    explicit HandTiles(std::span<const std::shared_ptr<Tile>> hand);

    const Tile& operator[](size_t index) const { return m_tiles[index]; }
    const Rest& All() const { return m_all; }
    // Removes the first tile with that letter, and returns its index in the hand.
    uint8_t RemoveTile(Rest& rest, LetterSet letter) const
    {
        const Tiles tiles = m_withLetter[static_cast<size_t>(letter.Index())] & rest.tiles;
        rest.tiles &= ~(tiles & -tiles);                             // without the lowest bit, which is the first tile
        if (std::has_single_bit(tiles)) rest.letters.Remove(letter); // it was the last with that letter
        return static_cast<uint8_t>(std::countr_zero(tiles));
    }

private:
    std::vector<Tile> m_tiles;               // copies: the game may change a tile's score while a search runs
    std::array<Tiles, 32> m_withLetter = {}; // by `LetterSet::Index`
    Rest m_all;
};

} // namespace Solver
