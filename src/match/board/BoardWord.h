#pragma once

#include "platform/objects/Ref.h"

#include <vector>

class BoardSquare;

// A played word as the target of a booster. It consists of the squares on which its move put tiles; squares
// with tiles of earlier moves are left out.
class BoardWord {
public:
    explicit BoardWord(std::vector<Ref<BoardSquare>> playedPositions) : m_playedPositions(std::move(playedPositions)) {}

    const std::vector<Ref<BoardSquare>>& GetPlayedPositions() const { return m_playedPositions; }

private:
    std::vector<Ref<BoardSquare>> m_playedPositions;
};
