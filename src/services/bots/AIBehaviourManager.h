#pragma once

#include "platform/objects/Singleton.h"
#include "platform/text/Text.h"
#include "services/bots/AIBehaviour.h"

#include <memory>
#include <string>
#include <vector>

// Chooses the bot of each match.
class AIBehaviourManager : public Singleton<AIBehaviourManager> {
public:
    // Returns the same one until the next reset, whatever boosters are named. The player's power cards make a strong
    // bot more likely.
    AIBehaviour& GetSelectedAIBehaviour(const std::vector<std::string>& selectedBoosters = {});
    // Whether that is Tiler, who leads new players through their first matches.
    bool IsGuideSelected() { return ToUpperCase(GetSelectedAIBehaviour().GetName()) == "TILER"; }
    const BotProfiles& GetBotProfiles() const { return *m_botProfiles; }
    void ResetAIBehaviour() { m_selectedAIbehaviour = nullptr; }

private:
    using Behaviour = std::shared_ptr<const AIBehaviour>;

    // Null once the player has finished the tutorial and the two matches after it.
    Behaviour FindIntroduction() const;
    Behaviour ChooseBehaviour(const std::vector<std::string>& selectedBoosters, int32_t level) const;
    int32_t GetPowerChance(const std::vector<std::string>& selectedBoosters) const;

    std::vector<Behaviour> m_aiBehaviours;
    std::vector<Behaviour> m_aiPowerBehaviours;
    Behaviour m_tutorialAI;
    Behaviour m_game2AI; // the two matches after the tutorial
    Behaviour m_game3AI;
    std::shared_ptr<const BotProfiles> m_botProfiles;
    std::vector<std::string> m_powerCardList; // boosters
    Behaviour m_testBehaviour;                // if set, it is always chosen

    std::shared_ptr<AIBehaviour> m_selectedAIbehaviour;
    PUBLISH(AIBehaviourManager, Singleton<AIBehaviourManager>, m_aiBehaviours, m_aiPowerBehaviours, m_tutorialAI,
            m_game2AI, m_game3AI, m_botProfiles, m_powerCardList, m_testBehaviour)
};
