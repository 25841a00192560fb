#pragma once

#include "platform/objects/Singleton.h"

class ViewController;

// Shows a view with a spinner, which blocks the screen while the game waits for something.
class BlockerSpinnerView : public Singleton<BlockerSpinnerView> {
public:
    void ShowBlocker();
    // Closes the view, even if another view lies above it. A view that is still appearing closes once it has appeared.
    void CloseBlocker();

private:
    Ref<ViewController> m_view;
    RunningSequence m_pendingChange; // waits until no other view is being shown or hidden
    PUBLISH(BlockerSpinnerView, Singleton<BlockerSpinnerView>, m_view)
};
