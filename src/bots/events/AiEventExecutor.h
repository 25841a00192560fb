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
// performs their actions. Queued events run one after the other, and the bot's own move waits for them; the others run
// beside them.
class AiEventExecutor : public Component {
public:
    // Whether an event from the queue is running.
    bool IsEventExecuting() const { return m_eventExecuting; }
    // `value` is an emote or a booster, for the conditions that ask for one.
    void TriggerCondition(AIScript::Trigger trigger, const std::string& value = {});

    // ---- AiEventExecutorConditions.cpp ----

    bool CheckCondition(const AICondition& condition, const std::string& value = {}) const;
    // A number that the script keeps under a name; 0 until it is set.
    int32_t GetDictionaryValue(const std::string& key) const;

protected:
    void OnStart() override;
    void OnUpdate() override;

private:
    void OnBoardChanged();
    // Runs that still wait count, too.
    bool MayRunAgain(const AIEvent& event) const;
    bool Fires(const AIEvent& event, const std::string& value) const;
    void EnqueuAIActionEvent(AIEvent& event);
    void ExecuteAIEventQueue();
    Sequence ExecuteAIActions(AIEvent* event, bool runQueue);

    // In the tutorial, the word must also lie where the ghosts ask for it.
    bool IsValidWordOnBoard() const;

    // ---- AiEventExecutorActions.cpp ----

    // Ends when the next action may follow.
    Sequence Perform(const AIAction& action, AIEvent& event);
    Sequence ShowEmote(const AIAction& action);
    Sequence PlayBooster(const AIAction& action, AIEvent& event);
    void ShowBooster(const std::string& name);
    // Returns the entry for the match's language. If there is none, logs that and returns null.
    const LocalicedTilePlacement* GetLocalisedPlacement(const std::vector<LocalicedTilePlacement>& placements) const;

    Ref<AIOpponentPlayer> m_aiPlayer;
    Ref<TutorialDimmer> m_tutorialDimmer;

    std::shared_ptr<AIBehaviour> m_aiBehaviour; // keeps the events
    Ref<TurnTimer> m_timer;
    AIEvent* m_eventExecuting = nullptr; // from the queue
    std::deque<AIEvent*> m_aiEventQueue;
    std::map<std::string, int32_t, std::less<>> m_valueDictionary;
    bool m_isMatchOver = false;
    PUBLISH(AiEventExecutor, Component, m_aiPlayer, m_tutorialDimmer)
};
