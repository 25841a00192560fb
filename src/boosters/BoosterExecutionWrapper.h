#pragma once

#include <memory>
#include <vector>

class BoosterExecutionStep;
class ExecutableBooster;
struct BoosterEvent;

// How far a card's run has come.
//
// Cards run one after the other, on both devices in the same order. A hand that learns of several at once counts those
// that still wait (`m_runsToCome`): until its turn comes, a card hasn't been played for those before it. When the turn
// ends, the player's time to choose is over (`isCancelled`): the run goes on with what was chosen. It is given up if it
// hasn't acted by then, since nothing was chosen or the room takes no more cards of that turn.
enum class BoosterRunStage {
    Waiting, // behind others
    Acting,  // it asks for its targets, changes the match and begins its effects
    Seen,    // the match has changed; the next card waits until the animation is over
    GivenUp, // before anything happened: the card is as good as new
};

// One event of a played booster, waiting for its turn or running.
struct BoosterExecutionWrapper {
    std::shared_ptr<ExecutableBooster> executableBooster;
    std::shared_ptr<const BoosterEvent> boosterEvent;
    std::vector<std::shared_ptr<BoosterExecutionStep>> steps; // made when its turn comes; an action may add some
    bool executedByLocalPlayer = false;
    bool executedByBot = false; // of this device
    bool isCancelled = false;   // nobody chooses any more
    BoosterRunStage stage = BoosterRunStage::Waiting;

    bool IsGivenUp() const { return stage == BoosterRunStage::GivenUp; }
};
