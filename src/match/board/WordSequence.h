#pragma once

#include "platform/objects/Ref.h"

#include <cstdint>
#include <string>
#include <vector>

class BoardSquare;

// A word on the board, across or down: neighbouring squares with tiles.
class WordSequence {
public:
    // `positions` are in reading order.
    explicit WordSequence(std::vector<Ref<BoardSquare>> positions);

    int GetLength() const { return static_cast<int>(m_positions.size()); }
    const std::string& GetWord() const { return m_word; }
    int32_t GetScore() const { return m_score; }
    bool IsOnStartTile() const { return m_isOnStartTile; }
    // Whether some of the word's tiles belong to earlier moves.
    bool UsesExistingTiles() const { return m_usesExistingPlacedTiles; }
    const std::vector<Ref<BoardSquare>>& GetPositions() const { return m_positions; }

private:
    std::vector<Ref<BoardSquare>> m_positions;
    bool m_usesExistingPlacedTiles = false;
    bool m_isOnStartTile = false;
    std::string m_word;
    int32_t m_score = 0;
};
