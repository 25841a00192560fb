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

// The tasks of the day: which ones there are, which one comes next, and how matches count towards them. The player's
// document has places for them: the first one for the task of the day, the others for the long one.
class DailyChallengeController : public Singleton<DailyChallengeController> {
public:
    using Challenge = std::shared_ptr<const DailyChallenge>;

    Event<> OnDailyChallengeUpdated;

    // Null for an empty or unknown name.
    Challenge GetChallengeWithName(std::string_view name) const;
    // The next one for that place. Null when none fits the player.
    Challenge GetNewChallenge(int32_t challengeIndex) const;
    // Puts it into its place, which must be empty.
    void Begin(int32_t challengeIndex);

    // Call it after the match has been added to the player's statistics, and before its result is shown, which saves
    // the player's document.
    void OnGameOver(const MatchFigures& match, PlayerEndGameStatusProto status);
    void OnPlayerChangedProfilePicture();

    static bool IsQuestCompleted(const DailyChallengeProgress& progress);
    bool IsActiveChallengeTutorial(const DailyChallengeProgress& progress) const;
    // The place with the tutorial's quest; null when there is none.
    DailyChallengeProgress* GetActiveTutorialChallenge() const;
    bool HasActiveChallengeTutorial() const { return GetActiveTutorialChallenge() != nullptr; }

    // ---- the end of a challenge ----

    // Called when its reward has arrived.
    void End(int32_t challengeIndex);
    // Empties the place, remembers what was in it and begins the wait for the next one.
    void ResetChallenge(int32_t challengeIndex);
    void SetFirstStagedQuest();
    void Claimed() { OnDailyChallengeUpdated(); }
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

    std::vector<Challenge> m_allChallenges; // one of them, at random, is the task of the day
    Challenge m_tutorialQuest;
    std::vector<Challenge> m_stagedQuestsAfterTutorial; // one after the other, before the random ones
    Challenge m_longDailyChallengeQuest;
    PUBLISH(DailyChallengeController, Singleton<DailyChallengeController>, m_allChallenges, m_tutorialQuest,
            m_stagedQuestsAfterTutorial, m_longDailyChallengeQuest)
};
