/*
 * Applies a booster's effect on turn time. It either freezes the timer for the given amount at
 * once, or stores the amount in a modifier component on the timer's object.
 */
#include "boosters/modifiers/TimerTurnModifier.h"
#include "boosters/steps/BoosterActionSteps.h"
#include "match/TurnTimer.h"
#include "matchscreen/flow/GameFlow.h"
#include "platform/objects/SceneObject.h"

std::vector<EffectTarget> BoosterActionStepModifyTime::ExecuteStep(BoosterExecutionState& state)
{
    if (action->actionType == BoosterActionType::AddTime)
        GameFlow::Instance()->GetTurnTimer().FreezeTime(static_cast<float>(action->amount));
    else
        ChangeLaterTurn();
    return {};
}

void BoosterActionStepModifyTime::ChangeLaterTurn() const
{
    const GameFlow& match = *GameFlow::Instance();
    TurnTimer& timer = match.GetTurnTimer();
    // `action->turn` counts from the current turn: 2, played at index 4, means index 6.
    const int turn = match.GetCurrentTurn()->m_index + action->turn;
    // Adds to that turn's existing modifier, so no second one is created.
    for (TimerTurnModifier* modifier : timer.GetObject().GetComponents<TimerTurnModifier>())
        if (modifier->GetTurn() == turn) return modifier->AddTime(action->amount);

    timer.GetObject().AddComponent<TimerTurnModifier>().SetupTurnModifier(turn, timer, action->amount);
}
