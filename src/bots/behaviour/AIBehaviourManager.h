/*
 * Keeps one bot's settings in a singleton and hands them out read-only.
 */
#pragma once

#include "bots/behaviour/AIBehaviour.h"
#include "platform/objects/Singleton.h"

// Knows the bot of the current match.
class AIBehaviourManager : public Singleton<AIBehaviourManager> {
public:
    const AIBehaviour& GetSelectedAIBehaviour() const { return m_selectedAIbehaviour; }

private:
    // Held by value, so references from the getter depend on this manager's lifetime.
    AIBehaviour m_selectedAIbehaviour;
    PUBLISH(AIBehaviourManager, Singleton<AIBehaviourManager>, m_selectedAIbehaviour)
};
