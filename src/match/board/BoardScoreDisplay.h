#pragma once

#include "platform/objects/Component.h"

#include <cstdint>
#include <vector>

class ActiveLetterTile;
class PlayerInfoDisplay;
class ScoreTrail;

// Shows how the score of a played word flies to the player's panel and is added there.
class BoardScoreDisplay : public Component {
public:
    // `newTotal` is the player's score with the word. A trail starts from each played tile, and from each other tile of
    // the words that it is part of.
    Sequence ShowWordScore(float delay, int32_t newTotal, std::vector<Ref<ActiveLetterTile>> playedTiles);
    void ShowProfilePicture();

private:
    Ref<PlayerInfoDisplay> playerInfoDisplay;
    float m_wordScoreDisplayTime = 0.5f; // seconds for which a trail flies
    Ref<ScoreTrail> m_scoreTrailTemplate;
    Ref<Transform> m_targetScore;   // where the trails end
    float m_scoreCountDelay = 0.5f; // seconds after the trails have started, when the score begins to count
    PUBLISH(BoardScoreDisplay, Component, playerInfoDisplay, m_wordScoreDisplayTime, m_scoreTrailTemplate,
            m_targetScore, m_scoreCountDelay)
};
