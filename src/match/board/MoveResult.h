#pragma once

#include "platform/objects/Ref.h"
#include "words/MoveResultSimple.h"

#include <vector>

class BoardSquare;

// A move on the board, checked and scored.
class MoveResult : public MoveResultSimple {
public:
    MoveResult(bool isLocalPlayer, bool isValid, int32_t score)
        : MoveResultSimple(isValid, score), m_isLocalPlayer(isLocalPlayer)
    {
    }

    bool IsLocalPlayer() const { return m_isLocalPlayer; }
    // The squares with the move's tiles, column by column. An invalid move has them, too.
    const std::vector<Ref<BoardSquare>>& GetPlayedPositions() const { return m_playedPositions; }
    void SetPlayedPositions(std::vector<Ref<BoardSquare>> positions) { m_playedPositions = std::move(positions); }
    // The squares of the main word, in reading order; empty for an invalid move.
    const std::vector<Ref<BoardSquare>>& GetPrimaryWordPositions() const { return m_primaryWordPositions; }
    void SetPrimaryWordPositions(std::vector<Ref<BoardSquare>> positions)
    {
        m_primaryWordPositions = std::move(positions);
    }

private:
    std::vector<Ref<BoardSquare>> m_playedPositions;
    bool m_isLocalPlayer;
    std::vector<Ref<BoardSquare>> m_primaryWordPositions;
};
