#pragma once

#include "platform/objects/Ref.h"

#include <vector>

class BoardSquare;

// A word that was played, as a booster's target: the squares on which the move put tiles.
class BoardWord {
public:
    explicit BoardWord(std::vector<Ref<BoardSquare>> playedPositions) : m_playedPositions(std::move(playedPositions)) {}

    const std::vector<Ref<BoardSquare>>& GetPlayedPositions() const { return m_playedPositions; }

private:
    std::vector<Ref<BoardSquare>> m_playedPositions;
};
