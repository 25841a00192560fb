#pragma once

#include "platform/objects/Component.h"

#include <cstdint>
#include <vector>

class ActiveLetterTile;
class PlayerInfoDisplay;
class ScoreTrail;

// Brings the score of a played word to its player's panel.
class BoardScoreDisplay : public Component {
public:
    // `score` is the player's new total, `playedTiles` those of the move. A trail comes from every tile of its words.
    Sequence ShowWordScore(float delay, int32_t score, std::vector<Ref<ActiveLetterTile>> playedTiles);
    void ShowProfilePicture();

private:
    Ref<PlayerInfoDisplay> playerInfoDisplay;
    float m_wordScoreDisplayTime = 0.5f; // flight of a trail
    Ref<ScoreTrail> m_scoreTrailTemplate;
    Ref<Transform> m_targetScore;
    float m_scoreCountDelay = 0.5f; // from the start of the trails
    PUBLISH(BoardScoreDisplay, Component, playerInfoDisplay, m_wordScoreDisplayTime, m_scoreTrailTemplate,
            m_targetScore, m_scoreCountDelay)
};
