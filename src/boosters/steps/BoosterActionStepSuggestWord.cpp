#include "boosters/steps/BoosterActionStepSuggestWord.h"

#include "match/board/BoardSquare.h"
#include "match/board/GameBoard.h"
#include "match/board/WordSolutionFinder.h"
#include "match/flow/GameFlow.h"
#include "match/players/GamePlayer.h"
#include "match/tiles/ActiveLetterTile.h"
#include "match/tiles/PlayerHand.h"
#include "match/tiles/TileBag.h"
#include "platform/log/Debug.h"
#include "platform/text/Text.h"
#include "services/bots/RandomNumberGenerator.h"
#include "words/BoardLanguageSettings.h"
#include "words/Points.h"

#include <algorithm>
#include <cmath>

namespace {

// Lays the move's tiles on the board as the pending word. Skips tiles that have left the hand, and tiles whose square
// is no longer free.
void LayMove(BoosterExecutionState& state, const FoundSolution& move)
{
    const GameFlow& match = *GameFlow::Instance();
    const GameBoard& board = match.GetGameBoard();
    std::vector<Ref<ActiveLetterTile>> tiles;
    std::vector<Vector3> positions;
    for (int32_t i = 0; i < move.GetNumTilesToUse(); ++i) {
        const auto& [tileId, x, y, hasCrossingWord] = move.GetMoveAtIndex(i);
        ActiveLetterTile* tile = match.GetTileBag().GetActiveTileWithId(tileId);
        if (!tile || !board.IsInBounds(x, y)) continue;
        // Skip a tile that isn't in the hand, such as one that the local player drags. But a tile of the opponent may
        // only look dragged on this device: lay it nevertheless.
        if (!tile->IsInHand() && (state.m_executedByLocalPlayer || !tile->IsDragged())) continue;
        BoardSquare& square = board.GetSquare(x, y);
        if (square.IsFilled() || square.IsBlocked()) continue;
        tile->RemoveFromHand();
        tiles.emplace_back(*tile);
        positions.push_back(square.GetTransform().GetPosition());
        // `TileTussleEffect` tells the board when a tile has landed.
        square.SetContainedTileWithoutPlacement(tile, /*sendSquareModified=*/false);
    }
    state.blackboard[BoosterBlackboard::SuggestWordSolutionTiles] = std::move(tiles);
    state.blackboard[BoosterBlackboard::SuggestWordSolutionPositions] = std::move(positions);
}

// The score with the bonus for long moves, which the solver leaves out.
int32_t ScoreOf(const FoundSolution& solution)
{
    const auto tiles = static_cast<size_t>(solution.GetNumTilesToUse());
    return Points::Sum(solution.GetExpectedMoveResult()->GetScore(),
                       GameFlow::Instance()->GetLanguageSettings().GetLengthBonus(tiles));
}

} // namespace

// Returns the tiles of the hand, for the effects. `ExecuteStepSequence` then finds the word.
std::vector<EffectTarget> BoosterActionStepSuggestWord::ExecuteStep(BoosterExecutionState& state)
{
    std::vector<EffectTarget> shown;
    if (state.m_executedByLocalPlayer) {
        // The targets are the tiles of the hand. Clear them: only the found move is sent to the other device.
        for (const BoosterTargetObject& target : std::exchange(state.targetList, {}))
            shown.push_back({EffectTargetType::ActiveTile, target});
    } else {
        for (const Ref<ActiveLetterTile>& tile : state.GetPlayer().GetPlayerHand().GetAllActiveLetterTiles())
            shown.push_back({EffectTargetType::ActiveTile, tile});
    }
    return shown;
}

Sequence BoosterActionStepSuggestWord::ExecuteStepSequence(std::shared_ptr<BoosterExecutionState> state)
{
    const PlayerHand& hand = state->GetPlayer().GetPlayerHand();
    if (!state->m_executedByLocalPlayer) // nothing reads this value
        state->blackboard[BoosterBlackboard::SuggestWordPlayerHand] = hand.GetAllActiveLetterTiles();

    if (!state->m_executedByLocalPlayer && !state->m_executionWrapper->executedByBot) {
        // The other device has found the word, and has sent the move as a target.
        for (const BoosterTargetObject& target : state->targetList)
            if (const auto* move = std::get_if<std::shared_ptr<const FoundSolution>>(&target)) LayMove(*state, **move);
        co_return;
    }

    const auto answer = std::make_shared<std::optional<std::vector<FoundSolution>>>();
    WordSolutionFinder::Instance()->FindSolutions(
        GameFlow::Instance()->GetGameBoard(),
        [answer](std::vector<FoundSolution> found) { *answer = std::move(found); }, hand);
    co_await Until([&] { return answer->has_value() || m_isCancelled; });
    if (!m_isCancelled) OnFoundSolutions(std::move(**answer));
    if (m_selectedSolution) {
        LayMove(*state, *m_selectedSolution);
        state->targetList.emplace_back(m_selectedSolution);
    }
    state->TriggerEvent(BoosterBlackboard::SuggestWordSolution);
}

void BoosterActionStepSuggestWord::OnFoundSolutions(std::vector<FoundSolution> solutions)
{
    Debug::Log("Found solutions: " + std::to_string(solutions.size()));
    if (solutions.empty()) return;
    std::ranges::sort(solutions, std::greater(), ScoreOf);

    auto picked = solutions.begin(); // the best word, which boosters with a negative amount suggest
    if (action->amount >= 0) {
        // A bot's script may have set the word, for one booster: `GetWordOveride` also forgets it.
        const std::string wanted = ToUpperCase(GameFlow::Instance()->GetWordOveride());
        picked = std::ranges::find_if(solutions, [&](const FoundSolution& solution) {
            return !wanted.empty() && solution.GetExpectedMoveResult()->GetWord() == wanted;
        });
        if (picked == solutions.end()) { // pick a good one, which is seldom the best
            const auto count = static_cast<int32_t>(solutions.size());
            // Around the end of the first quarter, and usually within the first half.
            const double drawn = RandomNumberGenerator::Normal(/*location=*/static_cast<float>(count / 4),
                                                               /*scale=*/static_cast<float>(count / 6));
            picked = solutions.begin() + static_cast<int32_t>(std::clamp(std::nearbyint(drawn), 0.0, count - 1.0));
        }
    }
    m_selectedSolution = std::make_shared<const FoundSolution>(*picked);
    Debug::Log("BOOSTER: Picked word: " + picked->GetExpectedMoveResult()->GetWord());
}
