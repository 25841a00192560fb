#include "words/solver/LineSearch.h"

#include "words/LetterGraph.h"

#include <algorithm>
#include <bit>

namespace Solver {

const std::vector<LineSearch::Move>& LineSearch::Find(const std::vector<LineSquare>& line)
{
    m_line = line.data();
    m_tiles.resize(line.size());
    m_moves.clear();
    m_placedTiles.clear();

    int space = 0;             // free squares since the last anchor or square that can't be used
    bool isTileBefore = false; // touches the first of them
    for (int position = 0; position < static_cast<int>(line.size()); ++position) {
        const LineSquare& square = line[position];
        const bool canBeUsed = square.letter != 0 || square.allowed != 0;
        if (canBeUsed && !square.isAnchor) {
            ++space;
            continue;
        }
        if (canBeUsed) FindFrom(position, isTileBefore ? space - 1 : space);
        space = 0;
        isTileBefore = square.letter != 0;
    }
    std::sort(m_moves.begin(), m_moves.end());
    return m_moves;
}

void LineSearch::FindFrom(int anchor, int spaceBefore)
{
    const auto findWith = [&](const HandTiles::Beginning& beginning, int length) {
        m_start = anchor - length;
        const auto* last = &beginning;
        for (int position = anchor - 1; position >= m_start; --position) {
            m_tiles[position] = last->tile;
            last = &m_hand.GetBeginning(last->shorter);
        }
        Extend(anchor, beginning.list, beginning.wordsBefore, beginning.free);
    };
    const LineSquare& square = m_line[anchor];
    if (square.letter != 0)
        m_hand.ForEachBeginning(spaceBefore, square.letter, findWith);
    else
        m_hand.ForEachBeginning(spaceBefore, square.allowed, findWith);
}

// Goes on with each letter of the list that fits the square.
void LineSearch::Extend(int position, uint32_t list, uint32_t wordsBefore, Tiles free)
{
    const LineSquare& square = m_line[position];
    const uint32_t wordsUpToList = wordsBefore + m_graph.CountWordsFrom(list);
    for (uint32_t node = list; node != 0; node = m_graph.isEndList(node) ? 0 : node + 1) {
        const uint8_t letter = m_graph.readChar(node);
        if (square.letter != 0) {
            if (letter != square.letter) continue;
            Step(position, node, wordsUpToList - m_graph.CountWordsFrom(node), free);
            return;
        }
        const Tiles tiles = m_hand.WithLetter(letter) & square.allowed & free;
        if (tiles == 0) continue;
        m_tiles[position] = static_cast<uint8_t>(std::countr_zero(tiles));
        Step(position, node, wordsUpToList - m_graph.CountWordsFrom(node), free & ~(Tiles(1) << m_tiles[position]));
    }
}

// The letter of `node` lies on the square: takes the word that ends here, if one does, and goes on.
void LineSearch::Step(int position, uint32_t node, uint32_t wordsBefore, Tiles free)
{
    const LineSquare& next = m_line[position + 1];
    const uint32_t list = m_graph.getOffset(node);
    if (m_graph.isEndWord(node) && next.letter == 0 && free != m_hand.All()) {
        m_moves.push_back({
            .place = wordsBefore + m_graph.CountWordsFrom(list), // longer words come first
            .start = static_cast<uint16_t>(m_start),
            .length = static_cast<uint16_t>(position + 1 - m_start),
            .tiles = static_cast<uint32_t>(m_placedTiles.size()),
        });
        m_placedTiles.insert(m_placedTiles.end(), m_tiles.begin() + m_start, m_tiles.begin() + position + 1);
    }
    if (list != 0 && (next.letter != 0 || (next.allowed & free) != 0)) Extend(position + 1, list, wordsBefore, free);
}

} // namespace Solver
