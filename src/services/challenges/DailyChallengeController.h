#pragma once

#include "connector/Commerce.h"
#include "platform/objects/Event.h"
#include "platform/objects/Singleton.h"
#include "services/challenges/DailyChallenge.h"
#include "services/challenges/DailyChallengeProgress.h"

#include <cstdint>
#include <memory>
#include <string_view>
#include <vector>

enum class PlayerEndGameStatusProto : int8_t;
struct MatchFigures;

// The daily challenges: which there are, which comes next, and how matches count towards them. The player's document
// has slots for them, by `challengeIndex`: slot 0 for the short challenge, slot 1 for the long challenge.
class DailyChallengeController : public Singleton<DailyChallengeController> {
public:
    using Challenge = std::shared_ptr<const DailyChallenge>;

    Event<> OnDailyChallengeUpdated;

    // Null for an empty or unknown name.
    Challenge GetChallengeWithName(std::string_view name) const;
    // The next challenge for the slot. Null if none suits the player.
    Challenge GetNewChallenge(int32_t challengeIndex) const;
    // Puts the next challenge into the slot, which must be empty.
    void Begin(int32_t challengeIndex);

    // Counts the match towards the challenges. Call it after the match has been added to the player's statistics, and
    // before its result is shown, which saves the player's document.
    void OnGameOver(const MatchFigures& match, PlayerEndGameStatusProto status);
    void OnPlayerChangedProfilePicture();

    static bool IsQuestCompleted(const DailyChallengeProgress& progress);
    bool IsActiveChallengeTutorial(const DailyChallengeProgress& progress) const;
    // The slot with the tutorial's challenge; null if there is none.
    DailyChallengeProgress* GetActiveTutorialChallenge() const;
    bool HasActiveChallengeTutorial() const { return GetActiveTutorialChallenge() != nullptr; }

    // ---- the end of a challenge ----

    // Call it when the challenge's reward has arrived.
    void End(int32_t challengeIndex);
    // Empties the slot, remembers which challenge was in it, and begins the pause before the next one.
    void ResetChallenge(int32_t challengeIndex);
    void SetFirstStagedQuest();                   // begins the first challenge after the tutorial's
    void Claimed() { OnDailyChallengeUpdated(); } // only raises the event; the claim itself is a purchase
    // For developers: completes all running challenges.
    void DebugCompleteChallenge();

protected:
    void OnStart() override;

private:
    void OnProductPurchased(const OstrelConnector::CommerceProduct& product);
    static int64_t EndOfPause(int32_t challengeIndex);
    void ShortenPauses();
    void SetPreviousDailyChallenge(const std::string& name);
    void ScheduleChallengeNotification();
    Challenge GetValidChallenge() const;
    bool IsConditionsValid(const DailyChallenge& challenge) const;

    std::vector<Challenge> m_allChallenges; // one of them, at random, is the short challenge
    Challenge m_tutorialQuest;
    std::vector<Challenge> m_stagedQuestsAfterTutorial; // come before the random ones, in this order
    Challenge m_longDailyChallengeQuest;
    PUBLISH(DailyChallengeController, Singleton<DailyChallengeController>, m_allChallenges, m_tutorialQuest,
            m_stagedQuestsAfterTutorial, m_longDailyChallengeQuest)
};
