#pragma once

#include "platform/objects/Component.h"

#include <cstdint>
#include <vector>

class ActiveLetterTile;

// Brings the score of a played word to its player's panel.
class BoardScoreDisplay : public Component {
public:
    // `score` is the player's new total, `tiles` those of the move.
    Sequence ShowWordScore(float delay, int32_t score, std::vector<Ref<ActiveLetterTile>> tiles);
    void ShowProfilePicture() {}

private:
    float m_wordScoreDisplayTime = 0.5f; // flight of the score
    PUBLISH(BoardScoreDisplay, Component, m_wordScoreDisplayTime)
};
