#pragma once

#include "platform/objects/Component.h"
#include "services/bots/AIScript.h"

#include <deque>
#include <map>
#include <memory>
#include <string>
#include <vector>

class AIOpponentPlayer;
class TurnTimer;
class TutorialDimmer;
struct AIBehaviour;

// Runs the script of the match's bot: listens to the match, finds the events whose triggers and conditions are met, and
// performs their actions. Events for the queue (`m_queueEvent`) run one after the other, and the bot's own move waits
// for them. All other events start at once.
class AiEventExecutor : public Component {
public:
    // Whether an event from the queue is running.
    bool IsEventExecuting() const { return m_eventExecuting; }
    // Starts or queues all events with this trigger whose conditions are met. For an emote or a booster, `value` is its
    // name, which some conditions check.
    void TriggerCondition(AIScript::Trigger trigger, const std::string& value = {});

    // ---- AiEventExecutorConditions.cpp ----

    bool CheckCondition(const AICondition& condition, const std::string& value = {}) const;
    // Returns the number that the script has stored under this name, or 0.
    int32_t GetDictionaryValue(const std::string& key) const;

protected:
    void OnStart() override;
    void OnUpdate() override;

private:
    void OnBoardChanged();
    // Whether the event may run once more. Runs that still wait in the queue count as done.
    bool HasRunsLeft(const AIEvent& event) const;
    bool AreConditionsMet(const AIEvent& event, const std::string& value) const;
    // Queues the event, or starts it at once. An event with the action `StopCurrentRunningAction` first ends all
    // running events.
    void EnqueuAIActionEvent(AIEvent& event);
    void ExecuteAIEventQueue();
    // With `runQueue`, the next event of the queue follows.
    Sequence ExecuteAIActions(AIEvent* event, bool runQueue);

    bool IsValidWordOnBoard() const;

    // ---- AiEventExecutorActions.cpp ----

    // Performs one action. Ends when the next action may follow.
    Sequence Perform(const AIAction& action, AIEvent& event);
    Sequence ShowEmote(const AIAction& action);
    Sequence PlayBooster(const AIAction& action, AIEvent& event);
    void RevealBoosterCard(const std::string& name);
    // Returns the entry for the match's language. If there is none, logs a warning and returns null.
    const LocalicedTilePlacement* GetLocalisedPlacement(const std::vector<LocalicedTilePlacement>& placements) const;

    Ref<AIOpponentPlayer> m_aiPlayer;
    Ref<TutorialDimmer> m_tutorialDimmer;

    std::shared_ptr<AIBehaviour> m_aiBehaviour; // owns the events
    Ref<TurnTimer> m_timer;
    AIEvent* m_eventExecuting = nullptr;                           // the running event of the queue
    std::deque<AIEvent*> m_aiEventQueue;                           // without the running one
    std::map<std::string, int32_t, std::less<>> m_valueDictionary; // the numbers that the script has stored
    bool m_isMatchOver = false;
    PUBLISH(AiEventExecutor, Component, m_aiPlayer, m_tutorialDimmer)
};
