#pragma once

#include "bots/behaviour/AIScript.h"
#include "platform/objects/Component.h"

#include <string>

class AIOpponentPlayer;

// Runs the script of the match's bot.
class AiEventExecutor : public Component {
public:
    // The bot's own move waits for it.
    bool IsEventExecuting() const { return false; }
    // `value` is an emote or a booster, for the conditions that ask for one.
    void TriggerCondition(AIScript::Trigger trigger, const std::string& value = {}) {}

private:
    Ref<AIOpponentPlayer> m_aiPlayer;
    PUBLISH(AiEventExecutor, Component, m_aiPlayer)
};
