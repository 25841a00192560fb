/*
 * Chooses the opponent of a match at the first request and keeps it until the reset. Players in
 * their introduction get a fixed bot exactly as authored. For others, the cards in hand set the
 * chance of a strong bot, level and trophies narrow the list, and the chosen bot then gets extra
 * events, a drawn difficulty and a random profile. The selection is a copy, so these changes never
 * reach the shared definitions.
 */
#include "services/bots/AIBehaviourManager.h"

#include "platform/objects/Random.h"
#include "services/RtpHost.h"
#include "services/player/CommonHelper.h"
#include "services/player/UserMethods.h"

#include <algorithm>
#include <iterator>

REGISTER_COMPONENT(AIBehaviourManager)

namespace {

constexpr int32_t WinsBeforePowerBots = 6; // after so many wins in a tournament, all bots are strong

AIBehaviour::AIDifficulty DrawDifficulty(int32_t level)
{
    using enum AIBehaviour::AIDifficulty;
    static constexpr AIBehaviour::AIDifficulty Beginner[] = {Normal, Better, Hard};
    // Repeated entries weight the draw: of these ten, four are Better, five Hard and one
    // WordNinja.
    static constexpr AIBehaviour::AIDifficulty Advanced[] = {Better, Better, Better, Better, Hard,
                                                             Hard,   Hard,   Hard,   Hard,   WordNinja};
    static constexpr AIBehaviour::AIDifficulty Expert[] = {Hard, Hard, WordNinja};
    if (level < 5) return Normal;
    if (level < 10) return Random::Pick(Beginner);
    return level < 20 ? Random::Pick(Advanced) : Random::Pick(Expert);
}

} // namespace

AIBehaviour& AIBehaviourManager::GetSelectedAIBehaviour(const std::vector<std::string>& selectedBoosters)
{
    if (m_selectedAIbehaviour) return *m_selectedAIbehaviour;
    if (const Behaviour introduction = FindIntroduction()) {
        m_selectedAIbehaviour = std::make_shared<AIBehaviour>(*introduction);
        return *m_selectedAIbehaviour;
    }
    const auto player = UserMethods::Player();
    // Without a player, level 0 leads to Normal difficulty.
    const int32_t level = player ? player->GetLevel() : 0;
    m_selectedAIbehaviour = std::make_shared<AIBehaviour>(*ChooseBehaviour(selectedBoosters, level));
    m_selectedAIbehaviour->CloneSocialBehavior(); // adds emotes and the like to the bot's events
    m_selectedAIbehaviour->SetDifficulty(DrawDifficulty(level));
    // Replaces the authored name, picture and tile back. This must precede the first
    // `GetAITarnwickUser`, which builds its user from the profile.
    m_selectedAIbehaviour->SetBotProfile(m_botProfiles->GetRandomProfile());
    return *m_selectedAIbehaviour;
}

AIBehaviourManager::Behaviour AIBehaviourManager::FindIntroduction() const
{
    if (CommonHelper::IsTutorial()) return m_tutorialAI;
    // Two matches are left right after the tutorial, so 2 means the first of them. Any other
    // number than 2 or 1 gives no fixed bot.
    const int32_t matchesToPlay = CommonHelper::IntroMatchCount(); // before the introduction is over
    switch (matchesToPlay) {
    case 2:
        return m_game2AI;
    case 1:
        return m_game3AI;
    default:
        return nullptr;
    }
}

AIBehaviourManager::Behaviour AIBehaviourManager::ChooseBehaviour(const std::vector<std::string>& selectedBoosters,
                                                                  int32_t level) const
{
    const int32_t trophies = UserMethods::PublicPlayerState().trophies;
    std::vector<Behaviour> candidates;
    const auto addSuitable = [&](const std::vector<Behaviour>& behaviours) {
        std::ranges::copy_if(behaviours, std::back_inserter(candidates),
                             [&](const Behaviour& behaviour) { return behaviour->Suits(level, trophies); });
    };
    if (Random::Range(0, 100) <= GetPowerChance(selectedBoosters)) addSuitable(m_aiPowerBehaviours);
    // Ordinary bots step in both when the draw fails and when no strong bot suits the player.
    if (candidates.empty()) addSuitable(m_aiBehaviours);
    if (m_testBehaviour) return m_testBehaviour; // testers want just this one, whatever was found above
    // If nobody suits, the spans are ignored. The caller dereferences the result, so
    // `m_aiBehaviours` must not be empty.
    return candidates.empty() ? Random::Pick(m_aiBehaviours) : Random::Pick(candidates);
}

int32_t AIBehaviourManager::GetPowerChance(const std::vector<std::string>& selectedBoosters) const
{
    if (OstrelRTP::RtpHost::IsTournamentMatch() && UserMethods::PlayerState().TournamentWins >= WinsBeforePowerBots)
        return 100;

    ptrdiff_t powerCards = 0;
    // A hand with two listed cards counts 2 and so gets 60 percent.
    for (const std::string& booster : selectedBoosters)
        powerCards += std::ranges::count(m_powerCardList, booster);
    static constexpr int32_t PercentByPowerCards[] = {10, 30, 60, 80}; // a hand has three cards at most
    return powerCards < std::ssize(PercentByPowerCards) ? PercentByPowerCards[powerCards] : 0;
}
