#pragma once

#include "platform/objects/Singleton.h"

#include <cstdint>

enum class PlayerEndGameStatusProto : int8_t;
struct MatchFigures;

// Not built yet: the tasks of the day, which matches count towards.
class DailyChallengeController : public Singleton<DailyChallengeController> {
public:
    // After the player's statistics have the match, and before its result is shown.
    void OnGameOver(const MatchFigures& match, PlayerEndGameStatusProto status) {}

private:
    PUBLISH(DailyChallengeController, Singleton<DailyChallengeController>)
};
