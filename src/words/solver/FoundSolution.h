#pragma once

#include "words/MoveResultSimple.h"

#include <cstdint>
#include <optional>
#include <utility>
#include <vector>

// A move: the tiles to place, and for moves of the solver what they are worth.
class FoundSolution {
public:
    struct MovePair {
        int32_t m_tileId = 0;
        int32_t m_x = 0;
        int32_t m_y = 0;
        bool m_hasCrossingWord = false; // the tile also makes a word across the main one

        bool operator==(const MovePair&) const = default;
    };

    explicit FoundSolution(std::vector<MovePair> movesToPlay) : m_movesToPlay(std::move(movesToPlay)) {}
    explicit FoundSolution(MoveResultSimple expectedResult, int32_t crossingWordCount = 0)
        : m_moveResult(std::move(expectedResult)), m_crossingWordCount(crossingWordCount)
    {
    }

    FoundSolution(std::vector<MovePair> movesToPlay, MoveResultSimple expectedResult, int32_t crossingWordCount)
        : m_movesToPlay(std::move(movesToPlay)),
          m_moveResult(std::move(expectedResult)),
          m_crossingWordCount(crossingWordCount)
    {
    }

    void Add(int32_t tileId, int32_t x, int32_t y, bool hasCrossingWord)
    {
        m_movesToPlay.push_back({tileId, x, y, hasCrossingWord});
    }

    int32_t GetNumTilesToUse() const { return static_cast<int32_t>(m_movesToPlay.size()); }
    const MovePair& GetMoveAtIndex(int32_t index) const { return m_movesToPlay[index]; }
    int32_t GetCrossingWordCount() const { return m_crossingWordCount; }
    // Without the length bonus and the score modifier, which only the board knows. None for a move that was received.
    const std::optional<MoveResultSimple>& GetExpectedMoveResult() const { return m_moveResult; }

private:
    std::vector<MovePair> m_movesToPlay;
    std::optional<MoveResultSimple> m_moveResult;
    int32_t m_crossingWordCount = 0;
};
