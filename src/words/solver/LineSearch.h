#pragma once

#include "words/WordScore.h"
#include "words/solver/HandTiles.h"

#include <array>
#include <cstdint>
#include <optional>
#include <stop_token>
#include <utility>
#include <vector>

class LetterGraph;

namespace Solver {

// A square of a row or column, with what a word along that line needs to know about it.
struct LineSquare {
    uint8_t x = 0; // on the board, which has at most 32 columns and rows
    uint8_t y = 0;
    uint8_t letter = 0;    // of the tile on this square, or 0
    bool isAnchor = false; // each move needs an anchor: a square with a tile, one beside a tile, or a start square
    LetterSet letters;     // those that fit here, also into the crossing word; none if the square is blocked

    int32_t tileScore = 0; // of the tile on this square
    int32_t letterMultiplier = 1;
    int32_t wordMultiplier = 1;
    std::optional<WordScore> crossingScore; // of the tiles that the crossing word already has, if there is one
};

// A row or column, followed by one more square that can't be used.
using Line = std::vector<LineSquare>;

// Finds the words that a hand can make along the lines of a board.
//
// Each word is found from its first anchor. All letters before the anchor come from the hand. So every beginning that
// the hand can spell is made only once, and tried before each anchor that has enough free squares before it. From there
// the word is extended letter by letter, as the letter graph allows.
class LineSearch {
public:
    struct Move {
        uint32_t wordIndex; // in the list of words
        uint32_t length;
        const LineSquare* start;
        std::array<uint8_t, HandTiles::LargestHand> tiles; // indices in the hand, one for each free square
    };

    LineSearch(const LetterGraph& graph, const HandTiles& hand, std::stop_token stop)
        : m_graph(graph), m_hand(hand), m_stop(std::move(stop))
    {
    }

    // Returns a list of moves for each row, then for each column. Each list is sorted by the word's index, then by the
    // square on which the word starts.
    std::vector<std::vector<Move>> Find(const std::vector<Line>& rows, const std::vector<Line>& columns);

private:
    struct Anchor {
        const LineSquare* square;
        int room;                 // the number of free squares before the anchor, for a word's beginning
        std::vector<Move>* moves; // the list for the anchor's line
    };

    void FindAnchors(const Line& line, std::vector<Move>& moves);
    // `node` is that of the last letter so far. `wordIndex` is the index that the letters so far would have in the list
    // of words.
    void TryBeginning(int length, uint32_t node, uint32_t wordIndex, HandTiles::Rest rest);
    void Extend(const LineSquare* square, int placed, uint32_t node, uint32_t wordIndex, HandTiles::Rest rest);

    const LetterGraph& m_graph;
    const HandTiles& m_hand;
    std::stop_token m_stop;
    std::vector<Anchor> m_anchors; // those with the most room first

    // The word that is being built.
    const Anchor* m_anchor = nullptr;
    const LineSquare* m_start = nullptr;
    std::array<uint8_t, HandTiles::LargestHand> m_tiles{};
};

} // namespace Solver
