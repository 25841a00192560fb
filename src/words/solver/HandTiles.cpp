/*
 * Copies the first tiles of a hand and builds the bit sets from which a search takes them.
 */
#include "words/solver/HandTiles.h"

#include <algorithm>

namespace Solver {

HandTiles::HandTiles(std::span<const std::shared_ptr<Tile>> hand)
{
    for (const auto& tile : hand.first(std::min(hand.size(), LargestHand))) {
        // The size is read before the tile is added, so the third tile gets bit 4.
        const Tiles bit = Tiles(1) << m_tiles.size();
        m_tiles.push_back(*tile);
        const LetterSet letter(static_cast<uint8_t>(tile->m_letter));
        if (!letter.IsEmpty()) m_withLetter[static_cast<size_t>(letter.Index())] |= bit;
        m_all.tiles |= bit;
        m_all.letters.Add(letter);
    }
}

} // namespace Solver
