#include "boosters/steps/BoosterActionSteps.h"
#include "match/flow/GameFlow.h"
#include "match/players/LocalGamePlayer.h"
#include "match/tiles/ActiveLetterTile.h"
#include "match/tiles/TileBag.h"
#include "platform/objects/Random.h"
#include "words/Points.h"
#include "words/TWRandom.h"

// These actions don't redraw tiles: a tile shows its new score when an effect reaches it.

std::vector<EffectTarget> BoosterActionStepModifyScore::ExecuteStep(BoosterExecutionState& state)
{
    Random::Seed(state.m_seed);
    for (const ActiveLetterTile* target : state.GetTargets<ActiveLetterTile>()) {
        Tile& tile = *target->GetTile();
        tile.m_score = GetNewScore(tile);
    }
    state.RefreshPendingScore();
    return {};
}

int32_t BoosterActionStepModifyScore::GetNewScore(const Tile& tile) const
{
    const int32_t amount = action->amount;
    switch (action->actionType) {
    case BoosterActionType::SetScore:
        return amount;
    case BoosterActionType::AddScore:
        return Points::Sum(tile.m_score, amount);
    case BoosterActionType::MultiplyScore:
        return Points::Product(tile.m_score, amount);
    case BoosterActionType::DivideScore:
        // In 64 bits, since the lowest score divided by -1 doesn't fit into 32.
        return amount == 0 ? tile.m_score : static_cast<int32_t>(int64_t{tile.m_score} / amount);
    case BoosterActionType::SetScoreRandom:
        return Random::Range(2, amount + 1); // at least 2, at most `amount`
    case BoosterActionType::SetScoreToSumOfHand: {
        int32_t sum = 0;
        for (const auto& other : GameFlow::Instance()->GetTileBag().GetPlayableTilesForPlayer(tile.m_owner))
            sum = Points::Sum(sum, other->m_score);
        return sum;
    }
    default:
        return tile.m_score;
    }
}

std::vector<EffectTarget> BoosterActionStepShuffleScore::ExecuteStep(BoosterExecutionState& state)
{
    Random::Seed(state.m_seed); // for the effects that follow; the shuffle below has a random generator of its own
    const std::vector<ActiveLetterTile*> tiles = state.GetTargets<ActiveLetterTile>();
    std::vector<int32_t> scores;
    for (const ActiveLetterTile* tile : tiles)
        scores.push_back(tile->GetScore());
    TWRandom(state.m_seed).Shuffle(scores);
    for (size_t i = 0; i < tiles.size(); ++i)
        tiles[i]->GetTile()->m_score = scores[i];
    state.RefreshPendingScore();
    return {};
}

std::vector<EffectTarget> BoosterActionStepPlayerScoreModifier::ExecuteStep(BoosterExecutionState& state)
{
    // The amount counts once for each target.
    const int32_t sign = action->actionType == BoosterActionType::PlayerScoreAddScore ? 1 : -1;
    const int32_t sum =
        Points::Product(Points::Product(action->amount, sign), static_cast<int32_t>(state.targetList.size()));
    GamePlayer& player = state.GetPlayer();
    // Despite its name, `SetScoreUpdateLabel` changes the score itself. Only the display may follow later.
    if (sum != 0) player.SetScoreUpdateLabel(Points::Sum(player.GetScore(), sum), state.GetCardFlightDuration());
    return {};
}
