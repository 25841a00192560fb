#include "words/solver/HandTiles.h"

#include "words/LetterGraph.h"

#include <algorithm>

namespace Solver {

HandTiles::HandTiles(std::span<const std::shared_ptr<Tile>> hand)
{
    for (const auto& tile : hand.first(std::min(hand.size(), LargestHand))) {
        const Tiles bit = Tiles(1) << m_tiles.size();
        m_tiles.push_back(*tile);
        const LetterSet letter(static_cast<uint8_t>(tile->m_letter));
        if (!letter.IsEmpty()) m_withLetter[static_cast<size_t>(letter.Index())] |= bit;
        m_all.tiles |= bit;
        m_all.letters.Add(letter);
    }
}

void HandTiles::FindBeginnings(const LetterGraph& graph)
{
    m_beginnings.push_back({.list = graph.Root(), .rest = m_all});
    for (uint32_t index = 0; index < m_beginnings.size();) {
        m_ends.push_back(static_cast<uint32_t>(m_beginnings.size()));
        while (index < m_ends.back())
            AddLongerBeginnings(index++, graph);
    }
}

void HandTiles::AddLongerBeginnings(uint32_t index, const LetterGraph& graph)
{
    const Beginning beginning = m_beginnings[index];
    const LetterSet next = graph.LettersFrom(beginning.list);
    const LetterSet nextOfHand = next & beginning.rest.letters;
    m_next.push_back(next);
    m_nextOfHand.push_back(nextOfHand);
    const uint32_t wordsUpToList = beginning.wordsBefore + graph.CountWordsFrom(beginning.list);
    for (const LetterSet letter : nextOfHand) {
        const uint32_t node = graph.Pick(beginning.list, letter);
        if (graph.getOffset(node) == 0) continue;
        Beginning longer{
            .list = graph.getOffset(node),
            .wordsBefore = wordsUpToList - graph.CountWordsFrom(node),
            .rest = beginning.rest,
            .shorter = index,
        };
        longer.tile = Take(longer.rest, letter);
        m_beginnings.push_back(longer);
    }
}

} // namespace Solver
