#pragma once

#include "words/WordScore.h"
#include "words/solver/HandTiles.h"

#include <cstdint>
#include <vector>

class LetterGraph;

namespace Solver {

// A square as a word along its line meets it.
struct LineSquare {
    uint8_t letter = 0;    // of the tile that lies here, or 0
    bool isAnchor = false; // a word on this square belongs to the move: a tile lies on it or beside it, or it's a start
    LetterSet letters;     // that fit here, with the word across; none on a stone

    int32_t tileScore = 0; // of the tile that lies here
    int32_t letterMultiplier = 1;
    int32_t wordMultiplier = 1;
    bool hasCrossingWord = false;
    WordScore crossingScore; // of the tiles that lie in the word across
};

// Finds the words that a hand can make along one line.
//
// A word is found from its first anchor: before it lie free squares only, so every beginning that the hand can make is
// tried there, and from the anchor on the word grows letter by letter through the graph.
class LineSearch {
public:
    struct Move {
        uint32_t place; // of the word in the list of words
        uint16_t start;
        uint16_t length;
        uint32_t tiles; // index of the first of `length` entries in `PlacedTiles`; those on filled squares mean nothing

        bool operator<(const Move& other) const
        {
            return place != other.place ? place < other.place : start < other.start;
        }
    };

    LineSearch(const LetterGraph& graph, const HandTiles& hand) : m_graph(graph), m_hand(hand) {}

    // The line's last square is one behind its end, which can't be used. The moves come by the word's place, then by
    // where it starts, and hold until the next call.
    const std::vector<Move>& Find(const std::vector<LineSquare>& line);
    const uint8_t* PlacedTiles(const Move& move) const { return &m_placedTiles[move.tiles]; }

private:
    void FindFrom(int anchor, int spaceBefore);
    void Extend(int position, uint32_t list, uint32_t wordsBefore, HandTiles::Rest rest);
    LetterSet Fitting(uint32_t list, const LineSquare& square, const HandTiles::Rest& rest) const;
    void Step(int position, uint32_t node, uint32_t wordsBefore, HandTiles::Rest rest);

    const LetterGraph& m_graph;
    const HandTiles& m_hand;
    const LineSquare* m_line = nullptr;
    int m_start = 0;
    std::vector<uint8_t> m_tiles; // the tile on each square
    std::vector<Move> m_moves;
    std::vector<uint8_t> m_placedTiles;
};

} // namespace Solver
