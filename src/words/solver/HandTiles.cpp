#include "words/solver/HandTiles.h"

#include "words/LetterGraph.h"

#include <algorithm>
#include <bit>

namespace Solver {

HandTiles::HandTiles(std::span<const std::shared_ptr<Tile>> hand)
{
    for (const auto& tile : hand.first(std::min(hand.size(), LargestHand))) {
        const Tiles bit = Tiles(1) << m_tiles.size();
        m_tiles.push_back(*tile);
        m_withLetter[static_cast<uint8_t>(tile->m_letter)] |= bit;
        m_all |= bit;
    }
}

void HandTiles::FindBeginnings(const LetterGraph& graph)
{
    m_beginnings.push_back({.list = graph.Root(), .free = m_all});
    for (uint32_t index = 0; index < m_beginnings.size();) {
        m_ends.push_back(static_cast<uint32_t>(m_beginnings.size()));
        while (index < m_ends.back())
            AddLongerBeginnings(index++, graph);
    }
}

void HandTiles::AddLongerBeginnings(uint32_t index, const LetterGraph& graph)
{
    const Beginning beginning = m_beginnings[index];
    Tiles nextTiles = 0;
    uint32_t nextLetters = 0;
    for (uint32_t node = beginning.list; node != 0; node = graph.isEndList(node) ? 0 : node + 1) {
        const uint8_t letter = graph.readChar(node);
        nextLetters |= LetterBit(letter);
        const Tiles tiles = m_withLetter[letter] & beginning.free;
        if (tiles == 0) continue;
        nextTiles |= tiles;
        if (graph.getOffset(node) == 0) continue;
        const int tile = std::countr_zero(tiles);
        m_beginnings.push_back({
            .list = graph.getOffset(node),
            .wordsBefore = beginning.wordsBefore + graph.CountWordsFrom(beginning.list) - graph.CountWordsFrom(node),
            .free = beginning.free & ~(Tiles(1) << tile),
            .shorter = index,
            .tile = static_cast<uint8_t>(tile),
        });
    }
    m_nextTiles.push_back(nextTiles);
    m_nextLetters.push_back(nextLetters);
}

} // namespace Solver
