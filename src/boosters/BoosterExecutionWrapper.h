#pragma once

#include <memory>
#include <vector>

class BoosterExecutionStep;
class ExecutableBooster;
struct BoosterEvent;

// One event of a played booster, waiting for its turn or running.
struct BoosterExecutionWrapper {
    std::shared_ptr<ExecutableBooster> executableBooster;
    std::shared_ptr<const BoosterEvent> boosterEvent;
    std::vector<std::shared_ptr<BoosterExecutionStep>> steps; // made when its turn comes; an action may add some
    bool executedByLocalPlayer = false;
    bool executedByBot = false; // of this device
    bool isCancelled = false;   // the turn ends: whoever still chooses has chosen
    bool isGivenUp = false;     // it ended before anything happened, so the card is as good as new
};
