/*
 * Gives a turn extra time or changes the time of a turn to come. Adding time acts at once on the
 * running clock. Any other action type is stored in a modifier component on the timer's own
 * object, which is looked up by turn index and created on first use. Both paths report no changed
 * targets.
 */
#include "boosters/BoosterExecutionWrapper.h"
#include "boosters/modifiers/TimerTurnModifier.h"
#include "boosters/steps/BoosterActionSteps.h"
#include "match/clock/TimeModifierDisplay.h"
#include "match/clock/TurnTimer.h"
#include "match/flow/GameFlow.h"
#include "match/players/GamePlayer.h"
#include "match/players/PlayerInfoDisplay.h"
#include "platform/objects/SceneObject.h"

std::vector<EffectTarget> BoosterActionStepModifyTime::ExecuteStep(BoosterExecutionState& state)
{
    if (action->actionType == BoosterActionType::AddTime) // the turn gets longer while the clock stands still
        GameFlow::Instance()->GetTurnTimer().FreezeTime(static_cast<float>(action->amount));
    else
        ChangeLaterTurn(state);
    return {};
}

void BoosterActionStepModifyTime::ChangeLaterTurn(const BoosterExecutionState& state) const
{
    const GameFlow& match = *GameFlow::Instance();
    TurnTimer& timer = match.GetTurnTimer();
    // With index 6 and `action->turn` 2 this is turn 8, which belongs to the same player as turn
    // 6.
    const int turn = match.GetCurrentTurn()->m_index + action->turn; // `action->turn` turns from now
    const std::shared_ptr<ExecutableBooster>& card = state.m_executionWrapper->executableBooster;
    // A turn keeps one modifier: a further booster for it adds its card here and skips the setup
    // and display below.
    for (TimerTurnModifier* modifier : timer.GetObject().GetComponents<TimerTurnModifier>())
        if (modifier->GetTurn() == turn) return modifier->AddTime(card, action->amount);

    auto& modifier = timer.GetObject().AddComponent<TimerTurnModifier>();
    modifier.SetupTurnModifier(turn, timer);
    modifier.AddTime(card, action->amount);
    // Turns alternate: after an even number of turns, it is the turn of this player again.
    const GamePlayer& player = action->turn % 2 == 0 ? state.GetPlayer() : state.GetOtherPlayer();
    // The time is already stored by now, so without a panel it is merely not displayed.
    if (const PlayerInfoDisplay* panel = player.GetPlayerInfoDisplay())
        modifier.ShowInTimeMofifierDisplay(*panel->GetTimeModifierDisplay());
}
