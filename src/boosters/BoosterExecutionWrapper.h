#pragma once

#include <memory>
#include <vector>

class BoosterExecutionStep;
class ExecutableBooster;
struct BoosterEvent;

// How far a card's run has come.
//
// Cards run one after the other, in the same order on both devices. If a hand learns of several played cards at once,
// it counts those that still wait (`m_waitingRuns`), since the cards before them must not see them as played yet. When
// the turn ends, the player can't choose any more (`isCancelled`), and the run goes on with what was chosen. If it
// hasn't acted by then, and nothing was chosen or the room takes no more cards of that turn, it is aborted.
enum class BoosterRunStage {
    Waiting,   // behind others
    Acting,    // it asks for its targets, changes the match and begins its effects
    Animating, // the match has changed; the next card waits until the animation is over
    Aborted,   // before anything happened: the card is as good as new
};

// One event of a played booster, waiting for its turn or running.
struct BoosterExecutionWrapper {
    std::shared_ptr<ExecutableBooster> executableBooster;
    std::shared_ptr<const BoosterEvent> boosterEvent;
    std::vector<std::shared_ptr<BoosterExecutionStep>> steps; // made when its turn comes; an action may add some
    bool executedByLocalPlayer = false;
    bool executedByBot = false; // of this device
    bool isCancelled = false;   // the player can't choose any more
    BoosterRunStage stage = BoosterRunStage::Waiting;

    bool IsAborted() const { return stage == BoosterRunStage::Aborted; }
};
