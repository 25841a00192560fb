#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

class DailyChallenge;

// A slot for a daily challenge, and how far the player has come with it.
struct DailyChallengeProgress {
    std::shared_ptr<const DailyChallenge> ChallengeConfig; // null while the slot is empty
    std::string ActiveChallenge;                           // the challenge's name
    int64_t DailyChallengeTimestampEnd = 0;                // in ticks; until then an empty slot stays empty
    int32_t CompletedAmountOnChallenge = 0;
    int32_t GamesPlayed = 0;

    DailyChallengeProgress() = default;
    // Reads what `ParseToString` returns. Numbers that are missing or can't be read are 0.
    explicit DailyChallengeProgress(std::string_view stored);
    DailyChallengeProgress(std::string name, int64_t timestampEnd, int32_t completedAmount, int32_t gamesPlayed);

    // Returns "name:ticks:amount:games", as the player's document stores it.
    std::string ParseToString() const;
    bool IsCountDownFinished() const; // whether an empty slot can get its next challenge
};
