/*
 * Turns what happens in the match into triggers, and the script events that match them into
 * running sequences. `OnStart` subscribes to the players, the board, the timer and the match, and
 * the callbacks lead to `TriggerCondition`, except the one that notes the end of the match. Events
 * that pass its checks either start at once or enter a queue, where `m_eventExecuting` marks the
 * running one. Each queued event starts its successor when it ends.
 */
#include "bots/events/AiEventExecutor.h"

#include "boosters/cards/BoosterCardManager.h"
#include "boosters/cards/CardToolTip.h"
#include "bots/player/AIOpponentPlayer.h"
#include "match/board/GameBoard.h"
#include "match/clock/TurnTimer.h"
#include "match/flow/GameFlow.h"
#include "match/players/LocalGamePlayer.h"
#include "matchscreen/screens/GameOverPopup.h"
#include "platform/log/Debug.h"
#include "services/boosters/Booster.h"
#include "services/bots/AIBehaviour.h"

#include <algorithm>

REGISTER_COMPONENT(AiEventExecutor)

using Trigger = AIScript::Trigger;

namespace {

constexpr bool ThenRunQueue = true, ThenStop = false; // what `ExecuteAIActions` does after the event

} // namespace

void AiEventExecutor::OnStart()
{
    GameFlow& match = *GameFlow::Instance();
    // Shares ownership, because the queue and `m_eventExecuting` hold plain pointers to events
    // inside this behaviour.
    m_aiBehaviour = m_aiPlayer->GetBehavior().shared_from_this();
    m_timer = match.GetTurnTimer();

    // Drops the event's arguments, so conditions that compare `value` see an empty string.
    // Triggers that need a name subscribe separately.
    const auto on = [this]<class... Arguments>(Event<Arguments...>& event, Trigger trigger) {
        event.Add(this, [this, trigger](Arguments...) { TriggerCondition(trigger); });
    };
    const auto boosterWasExecuted = [this](const Booster& booster) {
        TriggerCondition(Trigger::OnBoosterWasExecuted, booster.boosterInternalName);
    };
    if (auto* player = dynamic_cast<LocalGamePlayer*>(&match.GetLocalPlayer())) {
        player->OnEmote.Add(this, [this](const std::string& key) { TriggerCondition(Trigger::OnPlayerEmote, key); });
        BoosterCardManager::Of(*player).OnBoosterWasActivated.Add(this, boosterWasExecuted);
        on(player->OnSubmitWord, Trigger::OnPlayerSubmitWord);
        on(player->OnSubmitButtonClicked, Trigger::OnSubmitButtonClicked);
    }
    // A click on a card shows its tooltip.
    if (CardToolTip* toolTip = CardToolTip::Instance()) on(toolTip->OnToolTipVisible, Trigger::OnBoosterClicked);
    on(match.OnGameWillStart, Trigger::OnGameWillStart);
    on(match.OnTurnBegin, Trigger::OnTurnStart);
    on(match.OnTurnEnd, Trigger::OnTurnEnd);
    // Ends only the `OnUpdate` trigger. Others still work, such as the one for the game over view.
    match.OnGameOver.Add(this, [this] { m_isMatchOver = true; });
    on(m_aiPlayer->OnSubmitWord, Trigger::OnAISubmitWord);
    on(GameOverPopup::OnGameOverTriggerBotEmotes(), Trigger::OnGameOverViewVisible);
    match.GetGameBoard().OnBoardChanged.Add(this, &AiEventExecutor::OnBoardChanged);
    BoosterCardManager::Of(*m_aiPlayer).OnBoosterWasActivated.Add(this, boosterWasExecuted);
    on(m_timer->OnTimerTurnedRed, Trigger::OnTimerTurnedRed);
    // Comes last, so that events it sets off find the timer and the subscriptions in place.
    TriggerCondition(Trigger::OnSceneLoaded);
}

void AiEventExecutor::OnUpdate()
{
    if (!m_isMatchOver) TriggerCondition(Trigger::OnUpdate);
}

void AiEventExecutor::OnBoardChanged()
{
    TriggerCondition(Trigger::OnBoardChanged);
    if (IsValidWordOnBoard()) TriggerCondition(Trigger::OnValidWordOnBoard);
}

// Starts or queues the script's events that this trigger sets off.
void AiEventExecutor::TriggerCondition(Trigger trigger, const std::string& value)
{
    if (!m_aiBehaviour) return; // `OnStart` has yet to run
    for (AIEvent& event : m_aiBehaviour->GetAIEvents())
        if (event.m_enabled && event.m_trigger == trigger && HasRunsLeft(event) && AreConditionsMet(event, value))
            EnqueuAIActionEvent(event);
}

bool AiEventExecutor::HasRunsLeft(const AIEvent& event) const
{
    // The running event has left the queue, but `m_timesExecuted` includes it from its start. With
    // a maximum of 3, one run done and one waiting, 1 + 1 < 3 lets one more in; after that, 1 + 2
    // < 3 fails.
    const auto waiting = std::ranges::count(m_aiEventQueue, &event);
    return event.m_timesExecuted + waiting < event.m_maxExecutions;
}

bool AiEventExecutor::AreConditionsMet(const AIEvent& event, const std::string& value) const
{
    const auto holds = [&](const AICondition& condition) { return CheckCondition(condition, value); };
    // `any_of` is false for an empty list, so without this line an event with no conditions and a
    // mask other than `And` could never run.
    if (event.m_conditions.empty()) return true;
    return event.m_conditionMask == AIScript::ConditionMask::And ? std::ranges::all_of(event.m_conditions, holds)
                                                                 : std::ranges::any_of(event.m_conditions, holds);
}

void AiEventExecutor::EnqueuAIActionEvent(AIEvent& event)
{
    const auto stopsRunningEvents = [](const AIAction& action) {
        return action.m_actionType == AIScript::Actions::StopCurrentRunningAction;
    };
    if (std::ranges::any_of(event.m_actions, stopsRunningEvents)) {
        StopAllSequences();
        // The stopped sequence can't reach its own reset of this pointer. If it stayed set, the
        // queue would never start another event. Events still waiting in the queue are kept.
        m_eventExecuting = nullptr;
    }
    if (event.m_queueEvent) {
        m_aiEventQueue.push_back(&event);
        ExecuteAIEventQueue();
    } else {
        StartSequence(ExecuteAIActions(&event, ThenStop));
    }
}

// Starts the next event of the queue, unless one is running.
void AiEventExecutor::ExecuteAIEventQueue()
{
    if (m_aiEventQueue.empty() || m_eventExecuting) return;
    // Set before the sequence starts, so that queued events triggered meanwhile wait their turn.
    m_eventExecuting = m_aiEventQueue.front();
    m_aiEventQueue.pop_front();
    StartSequence(ExecuteAIActions(m_eventExecuting, ThenRunQueue));
}

Sequence AiEventExecutor::ExecuteAIActions(AIEvent* event, bool runQueue)
{
    // Counts at the start, so a run that fails or is stopped still uses up one execution.
    ++event->m_timesExecuted;
    // In the log, "True" or "False" before the id says whether the event comes from the queue.
    Debug::Log(std::string("Activated event with id ") + (runQueue ? "True " : "False ") + std::to_string(event->m_id));
    try {
        for (const AIAction& action : event->m_actions) {
            Debug::Log("Activated action " + EnumeratorName(action.m_actionType));
            co_await Perform(action, *event);
        }
    } catch (const std::exception& fault) { // the queue must go on: the bot waits for it
        Debug::LogException(fault);
    }
    // Even an event whose actions take no time gives up a frame here, so the queue's next event
    // doesn't start within the same one.
    co_await NextFrame();
    if (!runQueue) co_return;
    // Must be cleared first, since `ExecuteAIEventQueue` does nothing while it is set.
    m_eventExecuting = nullptr;
    ExecuteAIEventQueue();
}
