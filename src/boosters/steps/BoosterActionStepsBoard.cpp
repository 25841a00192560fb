#include "boosters/steps/BoosterActionSteps.h"
#include "match/board/ActiveBoardBlocker.h"
#include "match/board/BoardEffectLoader.h"
#include "match/board/BoardSquare.h"
#include "match/board/BoardWord.h"
#include "match/board/GameBoard.h"
#include "match/flow/GameFlow.h"
#include "match/tiles/ActiveLetterTile.h"
#include "platform/objects/Random.h"

#include <algorithm>

using TemplateSquare = BoardTemplate::BoardTemplateSquare;
using SquareType = BoardTemplate::SquareType;

namespace {

// Changes what the square is worth. Its picture stays as it is until an effect shows the new one.
void SetBonus(BoardSquare& square, const TemplateSquare& bonus)
{
    square.SetUp(bonus, square.GetX(), square.GetY(), GameFlow::Instance()->GetGameBoard(),
                 /*updateBonusSquare=*/false);
}

TemplateSquare MakeBonus(BoosterActionType actionType)
{
    switch (actionType) {
    case BoosterActionType::SetBoardBonusDL:
        return {SquareType::MultiplyLetter, 2};
    case BoosterActionType::SetBoardBonusTL:
        return {SquareType::MultiplyLetter, 3};
    case BoosterActionType::SetBoardBonusDW:
        return {SquareType::MultiplyWord, 2};
    case BoosterActionType::SetBoardBonusTW:
        return {SquareType::MultiplyWord, 3};
    case BoosterActionType::SetBoardStart:
        // A start square doesn't use its multiplier.
        return {SquareType::StartSpace, 2};
    default: { // a random bonus, double or triple
        const int32_t multiplier = Random::Range(2, 4);
        return {Random::Range(0, 2) == 1 ? SquareType::MultiplyLetter : SquareType::MultiplyWord, multiplier};
    }
    }
}

} // namespace

std::vector<EffectTarget> BoosterActionStepAddBlocker::ExecuteStep(BoosterExecutionState& state)
{
    BoardEffectLoader& loader = *BoardEffectLoader::Instance();
    std::vector<EffectTarget> blocked;
    for (BoardSquare* square : state.GetTargets<BoardSquare>()) {
        if (square->IsFilled() || square->IsBlocked()) continue;
        if (action->actionType == BoosterActionType::InstertRock)
            loader.InstantiateStone(*square);
        else
            loader.InstantiateIceBlock(*square);
        blocked.push_back({EffectTargetType::BoardBlocker, Ref(*square)});
    }
    return blocked;
}

std::vector<EffectTarget> BoosterActionStepRemoveBlocker::ExecuteStep(BoosterExecutionState& state)
{
    for (const ActiveBoardBlocker* blocker : state.GetTargets<ActiveBoardBlocker>())
        if (auto* square = blocker->GetComponentInParent<BoardSquare>(); square && square->IsBlocked())
            square->RemoveBlocker();
    return {};
}

std::vector<EffectTarget> BoosterActionStepRemoveWord::ExecuteStep(BoosterExecutionState& state)
{
    std::vector<Ref<BoardSquare>> squares;
    for (const BoosterTargetObject& target : state.targetList)
        if (const auto* word = std::get_if<std::shared_ptr<const BoardWord>>(&target); word && *word)
            std::ranges::copy((*word)->GetPlayedPositions(), std::back_inserter(squares));
    if (squares.empty()) return {};

    std::vector<EffectTarget> removed;
    for (const Ref<BoardSquare>& square : squares) {
        if (!square->IsFilled()) continue;
        square->ResetBonusUsed();
        removed.push_back({EffectTargetType::DiscardedTile, Ref(*square->GetCurrentTile())});
        // The tile stays visible until the effect takes it off the screen, which happens later on the other device.
        square->GetCurrentTile()->DiscardTile(ActiveLetterTile::AnimationOptions::None);
    }
    GameFlow::Instance()->GetGameBoard().RemoveLastMove(); // boosters only remove the last word
    return removed;
}

std::vector<EffectTarget> BoosterActionStepSetSquareBonus::ExecuteStep(BoosterExecutionState& state)
{
    Random::Seed(state.m_seed);
    std::vector<TemplateSquare> bonuses;
    std::vector<EffectTarget> changed;
    bool isUnderTile = false;
    for (BoardSquare* square : state.GetTargets<BoardSquare>()) {
        bonuses.push_back(MakeBonus(action->actionType));
        SetBonus(*square, bonuses.back());
        isUnderTile |= square->IsFilled();
        changed.push_back({EffectTargetType::BonusSquare, Ref(*square)});
    }
    state.blackboard[BoosterBlackboard::BonusSquareTemplateList] = std::move(bonuses);
    if (isUnderTile) state.RefreshPendingScore();
    return changed;
}

std::vector<EffectTarget> BoosterActionStepRandomPosition::ExecuteStep(BoosterExecutionState& state)
{
    // Remove the bonuses from their squares. `bonuses` lists them, `from` their squares in the same order: first the
    // letter bonuses, then the word bonuses.
    std::vector<TemplateSquare> bonuses, wordBonuses;
    std::vector<Ref<SceneObject>> from, fromWordBonuses;
    for (BoardSquare* square : state.GetTargets<BoardSquare>()) {
        const bool isLetterBonus = square->GetLetterMultiplier() > 1;
        if (isLetterBonus)
            bonuses.push_back({SquareType::MultiplyLetter, square->GetLetterMultiplier()});
        else
            wordBonuses.push_back({SquareType::MultiplyWord, square->GetWordMultiplier()});
        (isLetterBonus ? from : fromWordBonuses).emplace_back(square->GetObject());
        SetBonus(*square, /*bonus=*/{});
    }
    std::ranges::copy(wordBonuses, std::back_inserter(bonuses));
    std::ranges::copy(fromWordBonuses, std::back_inserter(from));

    Random::Seed(state.m_seed);
    const GameBoard& board = GameFlow::Instance()->GetGameBoard();
    // Squares under pending tiles stay in the list, since the other device may not know of these tiles yet.
    std::vector<Ref<BoardSquare>> candidates = board.FindAllEmptyBasicBoardTiles();
    std::ranges::copy(board.FindPlayedSquares(/*includeStartSquare=*/false), std::back_inserter(candidates));
    std::ranges::sort(candidates, {}, [](const auto& square) { return std::pair(square->GetX(), square->GetY()); });
    std::vector<Ref<BoardSquare>> free; // the candidates in whose row and column no bonus has been put yet
    std::vector<Ref<BoardSquare>> to;   // the new squares of the bonuses, in the order of `bonuses`
    for (const TemplateSquare& bonus : bonuses) {
        if (free.empty()) free = candidates;
        if (free.empty()) break;
        const Ref<BoardSquare> square = Random::Pick(free);
        std::erase(candidates, square);
        to.push_back(square);
        SetBonus(*square, bonus);
        std::erase_if(free, [&](const auto& other) {
            return other->GetX() == square->GetX() || other->GetY() == square->GetY();
        });
    }
    bonuses.resize(to.size());
    from.resize(to.size());

    state.blackboard[BoosterBlackboard::BonusSquareTargetPositionList] = std::move(to);
    state.blackboard[BoosterBlackboard::BonusSquareTemplateList] = std::move(bonuses);
    state.blackboard[BoosterBlackboard::BonusSquareTargetList] = std::move(from);
    state.RefreshPendingScore();
    return {};
}
