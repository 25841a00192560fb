#include "words/solver/LineSearch.h"

#include "words/LetterGraph.h"

#include <algorithm>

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
        const bool canBeUsed = !square.letters.IsEmpty();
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
        Extend(anchor, beginning.list, beginning.wordsBefore, beginning.rest);
    };
    const LineSquare& square = m_line[anchor];
    m_hand.ForEachBeginning(spaceBefore, square.letters, square.letter != 0, findWith);
}

// Goes on with each letter of the list that fits the square.
void LineSearch::Extend(int position, uint32_t list, uint32_t wordsBefore, HandTiles::Rest rest)
{
    const LineSquare& square = m_line[position];
    const uint32_t wordsUpToList = wordsBefore + m_graph.CountWordsFrom(list);
    for (const LetterSet letter : Fitting(list, square, rest)) {
        const uint32_t node = m_graph.Pick(list, letter);
        HandTiles::Rest left = rest;
        if (square.letter == 0) m_tiles[position] = m_hand.Take(left, letter);
        Step(position, node, wordsUpToList - m_graph.CountWordsFrom(node), left);
    }
}

LetterSet LineSearch::Fitting(uint32_t list, const LineSquare& square, const HandTiles::Rest& rest) const
{
    const LetterSet letters = m_graph.LettersFrom(list) & square.letters;
    return square.letter != 0 ? letters : letters & rest.letters;
}

// The letter of `node` lies on the square: takes the word that ends here, if one does, and goes on.
void LineSearch::Step(int position, uint32_t node, uint32_t wordsBefore, HandTiles::Rest rest)
{
    const LineSquare& next = m_line[position + 1];
    const uint32_t list = m_graph.getOffset(node);
    if (m_graph.isEndWord(node) && next.letter == 0 && rest.tiles != m_hand.All().tiles) {
        m_moves.push_back({
            .place = wordsBefore + m_graph.CountWordsFrom(list), // longer words come first
            .start = static_cast<uint16_t>(m_start),
            .length = static_cast<uint16_t>(position + 1 - m_start),
            .tiles = static_cast<uint32_t>(m_placedTiles.size()),
        });
        m_placedTiles.insert(m_placedTiles.end(), m_tiles.begin() + m_start, m_tiles.begin() + position + 1);
    }
    if (!Fitting(list, next, rest).IsEmpty()) Extend(position + 1, list, wordsBefore, rest);
}

} // namespace Solver
