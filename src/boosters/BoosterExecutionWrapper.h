#pragma once

#include <memory>
#include <vector>

class BoosterExecutionStep;
class ExecutableBooster;
struct BoosterEvent;

// How far the run of a played card has come.
//
// Cards run one after the other, in the same order on both devices. When the turn ends, the player can't choose any
// more (`isCancelled`), and the run goes on with what was chosen by then. The run of a local player's card is aborted
// if nothing was chosen, or if the room accepts no more cards of that turn, but only before it has changed the match.
enum class BoosterRunStage {
    Waiting,   // in the queue
    Acting,    // picks its targets, changes the match and starts its effects
    Animating, // has changed the match; the next card waits until the animation is over
    Aborted,   // has changed nothing: the card can be played again
};

// One event of a played booster, queued or running.
struct BoosterExecutionWrapper {
    std::shared_ptr<ExecutableBooster> executableBooster;     // the played card
    std::shared_ptr<const BoosterEvent> boosterEvent;         // a part of the card's definition
    std::vector<std::shared_ptr<BoosterExecutionStep>> steps; // made when the run begins; an action may add some
    bool executedByLocalPlayer = false;
    bool executedByBot = false; // this device's bot plays the card now; false in the card's later events
    bool isCancelled = false;   // the player can't choose any more
    BoosterRunStage stage = BoosterRunStage::Waiting;

    bool IsAborted() const { return stage == BoosterRunStage::Aborted; }
};
