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

// A square as a word along its line meets it.
struct LineSquare {
    uint8_t x = 0; // on the board, which has at most 32 columns and rows
    uint8_t y = 0;
    uint8_t letter = 0;    // of the tile that lies here, or 0
    bool isAnchor = false; // a word on this square belongs to the move: a tile lies on it or beside it, or it's a start
    LetterSet letters;     // that fit here, with the word across; none on a stone

    int32_t tileScore = 0; // of the tile that lies here
    int32_t letterMultiplier = 1;
    int32_t wordMultiplier = 1;
    std::optional<WordScore> crossingScore; // of the tiles that lie in the word across, if there is one
};

// A row or column, and one square more behind its end, which can't be used.
using Line = std::vector<LineSquare>;

// Finds the words that a hand can make along the lines of a board.
//
// A word is found from its first anchor. All letters before that come from the hand, so every beginning that the hand
// can make is spelled once, and laid before each anchor with room for it. From there the word grows through the graph,
// letter by letter.
class LineSearch {
public:
    struct Move {
        uint32_t place; // of the word in the list of words
        uint32_t length;
        const LineSquare* start;
        std::array<uint8_t, HandTiles::LargestHand> tiles; // of the hand, one for each free square in turn
    };

    LineSearch(const LetterGraph& graph, const HandTiles& hand, std::stop_token stop)
        : m_graph(graph), m_hand(hand), m_stop(std::move(stop))
    {
    }

    // The moves on each row, then on each column; by the word's place, then by where it starts.
    std::vector<std::vector<Move>> Find(const std::vector<Line>& rows, const std::vector<Line>& columns);

private:
    struct Anchor {
        const LineSquare* square;
        int room;                 // free squares before it that a beginning may take
        std::vector<Move>* moves; // on its line
    };

    void FindAnchors(const Line& line, std::vector<Move>& moves);
    // `node`: where the letters so far lead in the graph. `place`: where they would stand in the list of words.
    void Begin(int length, uint32_t node, uint32_t place, HandTiles::Rest rest);
    void Extend(const LineSquare* square, int placed, uint32_t node, uint32_t place, HandTiles::Rest rest);

    const LetterGraph& m_graph;
    const HandTiles& m_hand;
    std::stop_token m_stop;
    std::vector<Anchor> m_anchors; // those with most room first

    // The word in the making.
    const Anchor* m_anchor = nullptr;
    const LineSquare* m_start = nullptr;
    std::array<uint8_t, HandTiles::LargestHand> m_tiles{};
};

} // namespace Solver
