#pragma once

#include "platform/objects/Singleton.h"

class ViewController;

// Shows a view with a spinner, which blocks the screen while the game waits for something.
class BlockerSpinnerView : public Singleton<BlockerSpinnerView> {
public:
    void ShowBlocker();
    // Closes the view, also from beneath another one. If it is still appearing, it closes after that.
    void CloseBlocker();

private:
    Ref<ViewController> m_view;
    RunningSequence m_pendingChange; // waits until no other view is being shown or hidden
    PUBLISH(BlockerSpinnerView, Singleton<BlockerSpinnerView>, m_view)
};
