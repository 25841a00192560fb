#include "words/solver/LineSearch.h"

#include "words/LetterGraph.h"

#include <algorithm>
#include <functional>

namespace Solver {

std::vector<std::vector<LineSearch::Move>> LineSearch::Find(const std::vector<Line>& rows,
                                                            const std::vector<Line>& columns)
{
    m_anchors.clear();
    std::vector<std::vector<Move>> moves(rows.size() + columns.size());
    auto ofNextLine = moves.begin();
    for (const Line& row : rows)
        FindAnchors(row, *ofNextLine++);
    for (const Line& column : columns)
        FindAnchors(column, *ofNextLine++);
    std::ranges::sort(m_anchors, std::greater(), &Anchor::room);
    // The empty word comes after all words, so its index is their number. Each letter that is added makes the index
    // smaller, by its `DistanceToParent`.
    if (!m_anchors.empty()) TryBeginning(0, m_graph.Start(), m_graph.CountWords(), m_hand.All());
    for (auto& ofLine : moves)
        std::ranges::sort(ofLine, {}, [](const Move& move) { return std::pair(move.wordIndex, move.start); });
    return moves;
}

void LineSearch::FindAnchors(const Line& line, std::vector<Move>& moves)
{
    int room = 0; // -1 directly after a tile, since no word starts there
    for (const LineSquare& square : line) {
        const bool canBeUsed = !square.letters.IsEmpty();
        if (canBeUsed && square.isAnchor && room >= 0) m_anchors.push_back({&square, room, &moves});
        if (canBeUsed && !square.isAnchor)
            ++room;
        else
            room = square.letter != 0 ? -1 : 0;
    }
}

// A beginning is a row of letters from the hand, directly before an anchor. Tries the beginning that was built so far
// before every anchor with room for it, then every longer beginning.
void LineSearch::TryBeginning(int length, uint32_t node, uint32_t wordIndex, HandTiles::Rest rest)
{
    if (m_stop.stop_requested()) return;
    const LetterSet next = m_graph.LettersAfter(node);
    for (const Anchor& anchor : m_anchors) {
        if (anchor.room < length) break; // all further anchors have even less room
        if ((next & anchor.square->letters).IsEmpty()) continue;
        m_anchor = &anchor;
        m_start = anchor.square - length;
        Extend(anchor.square, length, node, wordIndex, rest);
    }
    if (length == m_anchors.front().room) return; // even the anchor with the most room has none for a longer beginning
    for (const LetterSet letter : m_graph.LettersAfter(node) & rest.letters) {
        HandTiles::Rest remaining = rest;
        m_tiles[length] = m_hand.RemoveTile(remaining, letter);
        const uint32_t longer = m_graph.Follow(node, letter);
        TryBeginning(length + 1, longer, wordIndex - m_graph.DistanceToParent(longer), remaining);
    }
}

// Extends the word by the tiles that lie from `square` on, and then tries each letter of the hand after them. The
// longer words are added first, as in the list of words, which leaves little to sort.
void LineSearch::Extend(const LineSquare* square, int placed, uint32_t node, uint32_t wordIndex, HandTiles::Rest rest)
{
    for (; square->letter != 0; ++square) {
        node = m_graph.Follow(node, square->letters);
        if (node == 0) return;
        wordIndex -= m_graph.DistanceToParent(node);
    }
    for (const LetterSet letter : m_graph.LettersAfter(node) & square->letters & rest.letters) {
        HandTiles::Rest remaining = rest;
        m_tiles[placed] = m_hand.RemoveTile(remaining, letter);
        const uint32_t longer = m_graph.Follow(node, letter);
        Extend(square + 1, placed + 1, longer, wordIndex - m_graph.DistanceToParent(longer), remaining);
    }
    const bool coversAnchor = square > m_anchor->square;
    if (m_graph.isEndWord(node) && placed > 0 && coversAnchor)
        m_anchor->moves->push_back({wordIndex, static_cast<uint32_t>(square - m_start), m_start, m_tiles});
}

} // namespace Solver
