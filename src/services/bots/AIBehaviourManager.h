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
    // Returns the bot of the current match. The first call after a reset chooses it: power cards in the player's hand,
    // `selectedBoosters`, make a strong bot more likely. Later calls ignore the hand.
    AIBehaviour& GetSelectedAIBehaviour(const std::vector<std::string>& selectedBoosters = {});
    // Whether the selected bot is Tiler, who leads new players through their first matches. Call it only once a bot is
    // chosen. Otherwise it chooses one itself, without regard to the player's hand.
    bool IsGuideSelected() { return ToUpperCase(GetSelectedAIBehaviour().GetName()) == "TILER"; }
    const BotProfiles& GetBotProfiles() const { return *m_botProfiles; }
    void ResetAIBehaviour() { m_selectedAIbehaviour = nullptr; }

private:
    using Behaviour = std::shared_ptr<const AIBehaviour>;

    // The bot of the tutorial or of one of the two matches after it. Null if the player has finished them.
    Behaviour FindIntroduction() const;
    Behaviour ChooseBehaviour(const std::vector<std::string>& selectedBoosters, int32_t level) const;
    // The chance of a strong bot, in percent.
    int32_t GetPowerChance(const std::vector<std::string>& selectedBoosters) const;

    std::vector<Behaviour> m_aiBehaviours;
    std::vector<Behaviour> m_aiPowerBehaviours; // strong bots
    Behaviour m_tutorialAI;
    Behaviour m_game2AI; // for the first match after the tutorial
    Behaviour m_game3AI; // for the second match after the tutorial
    std::shared_ptr<const BotProfiles> m_botProfiles;
    std::vector<std::string> m_powerCardList; // strong cards, by internal name: they attract strong bots
    Behaviour m_testBehaviour;                // if set, it is always chosen

    std::shared_ptr<AIBehaviour> m_selectedAIbehaviour;
    PUBLISH(AIBehaviourManager, Singleton<AIBehaviourManager>, m_aiBehaviours, m_aiPowerBehaviours, m_tutorialAI,
            m_game2AI, m_game3AI, m_botProfiles, m_powerCardList, m_testBehaviour)
};
