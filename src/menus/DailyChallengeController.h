#pragma once

#include "platform/objects/Singleton.h"

class EndState;

// The tasks of the day, which matches count towards.
class DailyChallengeController : public Singleton<DailyChallengeController> {
public:
    // After the player's statistics have the match, and before its result is shown.
    void OnGameOver(const EndState& endState) {}

private:
    PUBLISH(DailyChallengeController, Singleton<DailyChallengeController>)
};
