#pragma once

#include "match/BoosterTargetObject.h"
#include "matchscreen/flow/GamePlayer.h"

#include <vector>

// A bot, played on this device.
class AIOpponentPlayer : public GamePlayer {
public:
    void SetUpPlayer() override;

    // What it may choose for the boosters that it plays.
    const std::vector<BoosterTargetObject>& GetBoosterTargets() const { return m_boosterTargets; }
    // Adds the letter tiles that are worth something.
    void SetBoosterTargets(const std::vector<BoosterTargetObject>& targets);

protected:
    void OnWordLockedIn() override;

private:
    std::vector<BoosterTargetObject> m_boosterTargets;
    PUBLISH(AIOpponentPlayer, GamePlayer)
};
