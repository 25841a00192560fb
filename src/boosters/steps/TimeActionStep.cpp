#include "boosters/steps/BoosterActionSteps.h"
#include "match/TurnTimer.h"
#include "matchscreen/flow/GameFlow.h"

std::vector<EffectTarget> BoosterActionStepModifyTime::ExecuteStep(BoosterExecutionState& state)
{
    if (action->actionType == BoosterActionType::AddTime)
        GameFlow::Instance()->GetTurnTimer().FreezeTime(static_cast<float>(action->amount));
    return {};
}
