#include "match/board/BoardScoreDisplay.h"

#include "effects/ScoreTrail.h"
#include "match/board/BoardSquare.h"
#include "match/board/GameBoard.h"
#include "match/flow/GameFlow.h"
#include "match/players/PlayerInfoDisplay.h"
#include "match/tiles/ActiveLetterTile.h"
#include "ui/activators/SceneObjectExtensions.h"

REGISTER_COMPONENT(BoardScoreDisplay)

namespace {

constexpr float CountTime = 0.3f; // seconds for which the score counts up
constexpr int CountSteps = 5;

} // namespace

Sequence BoardScoreDisplay::ShowWordScore(float delay, int32_t newTotal, std::vector<Ref<ActiveLetterTile>> playedTiles)
{
    std::erase(playedTiles, nullptr); // a booster may have removed a tile while the word was revealed
    std::vector<Vector3> positions;   // of the played tiles, and of the other tiles in their words
    for (const auto& tile : GameFlow::Instance()->GetGameBoard().FindSequenceTilesForPositions(playedTiles))
        positions.push_back(tile->GetBoardSquare()->GetTransform().GetPosition());
    co_await Seconds(delay);

    for (const Vector3& position : positions) {
        ScoreTrail& trail = SceneObject::Instantiate(*m_scoreTrailTemplate);
        trail.GetTransform().SetPosition(position);
        trail.SetupTrail(*m_targetScore, m_wordScoreDisplayTime);
        SceneObjectExtensions::CustomActivate(trail.GetObject(), true);
    }
    co_await Seconds(m_scoreCountDelay);
    co_await playerInfoDisplay->IncrementScore(newTotal, CountTime, CountSteps);
}

void BoardScoreDisplay::ShowProfilePicture() { playerInfoDisplay->ShowProfilePicture(); }
