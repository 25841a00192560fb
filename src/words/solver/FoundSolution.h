#pragma once

#include "words/MoveResultSimple.h"

#include <array>
#include <cstdint>
#include <optional>
#include <span>
#include <utility>
#include <vector>

// A move: the tiles to place and, if the solver has found it, its word and score.
class FoundSolution {
public:
    // A tile and the square for it.
    struct MovePair {
        int32_t m_tileId = 0;
        int32_t m_x = 0;
        int32_t m_y = 0;
        bool m_hasCrossingWord = false; // the tile also makes a word across the main one

        bool operator==(const MovePair&) const = default;
    };

    FoundSolution() = default;
    explicit FoundSolution(std::span<const MovePair> movesToPlay)
    {
        for (const auto& [tileId, x, y, hasCrossingWord] : movesToPlay)
            Add(tileId, x, y, hasCrossingWord);
    }
    explicit FoundSolution(MoveResultSimple expectedResult, int32_t crossingWordCount = 0)
    {
        SetExpectedMoveResult(std::move(expectedResult), crossingWordCount);
    }

    void Add(int32_t tileId, int32_t x, int32_t y, bool hasCrossingWord)
    {
        const MovePair move{tileId, x, y, hasCrossingWord};
        if (m_tileCount < InnerTiles)
            m_firstTiles[m_tileCount] = move;
        else
            m_otherTiles.push_back(move);
        ++m_tileCount;
    }

    void SetExpectedMoveResult(MoveResultSimple result, int32_t crossingWordCount)
    {
        m_moveResult = std::move(result);
        m_crossingWordCount = crossingWordCount;
    }

    int32_t GetNumTilesToUse() const { return m_tileCount; }
    const MovePair& GetMoveAtIndex(int32_t index) const
    {
        return index < InnerTiles ? m_firstTiles[index] : m_otherTiles[index - InnerTiles];
    }
    int32_t GetCrossingWordCount() const { return m_crossingWordCount; }
    // Returns the result without the length bonus and the score modifier, which only the board knows. Returns nothing
    // for a move from the other device.
    const std::optional<MoveResultSimple>& GetExpectedMoveResult() const { return m_moveResult; }

private:
    // The number of tiles that are stored within this object. Few moves have more, so most allocate no memory.
    static constexpr int32_t InnerTiles = 5;

    std::array<MovePair, InnerTiles> m_firstTiles;
    std::vector<MovePair> m_otherTiles;
    int32_t m_tileCount = 0;
    std::optional<MoveResultSimple> m_moveResult;
    int32_t m_crossingWordCount = 0;
};
