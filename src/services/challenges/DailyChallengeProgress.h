#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

class DailyChallenge;

// A place for a task of the day, and how far the player has come with it.
struct DailyChallengeProgress {
    std::shared_ptr<const DailyChallenge> ChallengeConfig; // null while the place is empty
    std::string ActiveChallenge;                           // its name
    int64_t DailyChallengeTimestampEnd = 0;                // ticks; until then an empty place stays empty
    int32_t CompletedAmountOnChallenge = 0;
    int32_t GamesPlayed = 0;

    DailyChallengeProgress() = default;
    // As the player's document keeps it: "name:ticks:amount:games". Numbers that are missing or can't be read are 0.
    explicit DailyChallengeProgress(std::string_view stored);
    DailyChallengeProgress(std::string name, int64_t timestampEnd, int32_t completedAmount, int32_t gamesPlayed);

    std::string ParseToString() const;
    bool IsCountDownFinished() const;
};
