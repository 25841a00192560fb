/*
 * Turns a booster action into the step object that carries it out. `Make` picks the class from the
 * action type, and `MakeBoosterActionStep` then attaches the action, from which the step reads its
 * type and amount when it runs. Related types share a class, which tells them apart by
 * `action->actionType`. Types without a step give null, so callers have to expect that.
 */
#include "boosters/steps/BoosterActionSteps.h"

#include "boosters/steps/BoosterActionStepSuggestWord.h"

namespace {

std::shared_ptr<BoosterExecutionStep> Make(BoosterActionType actionType, BoosterTargetMask targetMask)
{
    // There is no default case, so a compiler that checks switches over enums can report a new
    // type that has no step yet. Until it gets one, it ends at the null below.
    switch (actionType) {
        using enum BoosterActionType;
    case SetScore:
    case AddScore:
    case MultiplyScore:
    case DivideScore:
    case SetScoreRandom:
    case SetScoreToSumOfHand:
        return std::make_shared<BoosterActionStepModifyScore>();
    case ShuffleScore:
        return std::make_shared<BoosterActionStepShuffleScore>();
    case PlayerScoreAddScore:
    case PlayerScoreRemoveScore:
        return std::make_shared<BoosterActionStepPlayerScoreModifier>();

    case DiscardTile:
        return std::make_shared<BoosterActionStepDiscardTile>();
    // This step needs the mask to choose whose hand to fill, as its target list may be empty or
    // hold other things. The steps for the hand size and for drawing boosters take it for the same
    // reason.
    case DrawTile:
        return std::make_shared<BoosterActionStepDrawTile>(targetMask);
    case IncreaseHandSize:
        return std::make_shared<BoosterActionIncreaseHandSize>(targetMask);
    case DiscardIfInHand:
        return std::make_shared<BoosterActionStepDiscardIfInHand>();
    case RevealOpponentHand:
        return std::make_shared<BoosterActionStepRevealOpponentTiles>();
    case CopyTile:
        return std::make_shared<BoosterActionStepCopyTile>();
    case AddToHand:
        return std::make_shared<BoosterActionStepAddToHand>();
    case LockTile:
        return std::make_shared<BoosterActionStepLockTile>();

    case AddTime:
    case ModifyTimeTurn:
        return std::make_shared<BoosterActionStepModifyTime>();

    // The step compares with `InstertRock` alone, so a further type listed here would lay ice.
    case InstertRock:
    case AddIceBlock:
        return std::make_shared<BoosterActionStepAddBlocker>();
    case RemoveRock:
        return std::make_shared<BoosterActionStepRemoveBlocker>();
    case RemovePlayedWord:
        return std::make_shared<BoosterActionStepRemoveWord>();
    case SetBoardBonusDL:
    case SetBoardBonusTL:
    case SetBoardBonusDW:
    case SetBoardBonusTW:
    case SetBoardStart:
    case SetBoardBonusRandom:
        return std::make_shared<BoosterActionStepSetSquareBonus>();
    case RandomizeBonusPosition:
        return std::make_shared<BoosterActionStepRandomPosition>();
    case SuggestWord:
        return std::make_shared<BoosterActionStepSuggestWord>();

    // The two types with a rarity get a step as well, but it returns at once without a card.
    case DrawRandomEpicBooster:
    case DrawRandomRareBooster:
    case DrawRandomBooster:
        return std::make_shared<BoosterActionStepDrawBooster>(targetMask);
    case DiscardBooster:
        return std::make_shared<BoosterActionStepDiscardBooster>();
    case ReactivateBooster:
        return std::make_shared<BoosterActionStepReactivateBooster>();
    case ActivateBoosterCopy:
        return std::make_shared<BoosterActionStepActivateBoosterCopy>();
    case LockBooster:
        return std::make_shared<BoosterActionStepLockBooster>();

    case StealTile: // these three actions do nothing
    case DonateTile:
    case SwapTiles:
        break;
    }
    return nullptr;
}

} // namespace

std::shared_ptr<BoosterExecutionStep> MakeBoosterActionStep(const BoosterAction& action, BoosterTargetMask targetMask)
{
    auto step = Make(action.actionType, targetMask);
    // Must happen before the step runs, since `ExecuteStep` reads its settings through `action`.
    // Null is passed on untouched.
    if (step) step->action = action;
    return step;
}
