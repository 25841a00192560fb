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
        if (m_numMoves < InnerMoves)
            m_firstMoves[m_numMoves] = move;
        else
            m_otherMoves.push_back(move);
        ++m_numMoves;
    }

    void SetExpectedMoveResult(MoveResultSimple result, int32_t crossingWordCount)
    {
        m_moveResult = std::move(result);
        m_crossingWordCount = crossingWordCount;
    }

    int32_t GetNumTilesToUse() const { return m_numMoves; }
    const MovePair& GetMoveAtIndex(int32_t index) const
    {
        return index < InnerMoves ? m_firstMoves[index] : m_otherMoves[index - InnerMoves];
    }
    int32_t GetCrossingWordCount() const { return m_crossingWordCount; }
    // Returns the result without the length bonus and the score modifier, which only the board knows. Returns nothing
    // for a move from the other device.
    const std::optional<MoveResultSimple>& GetExpectedMoveResult() const { return m_moveResult; }

private:
    // So many tiles are stored within this object. Few moves have more, so most need no memory of their own.
    static constexpr int32_t InnerMoves = 5;

    std::array<MovePair, InnerMoves> m_firstMoves;
    std::vector<MovePair> m_otherMoves;
    int32_t m_numMoves = 0;
    std::optional<MoveResultSimple> m_moveResult;
    int32_t m_crossingWordCount = 0;
};
