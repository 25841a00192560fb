#pragma once

#include "platform/objects/Singleton.h"

class ViewController;

// A view that blocks the screen with a spinner while something is waited for.
class BlockerSpinnerView : public Singleton<BlockerSpinnerView> {
public:
    void ShowBlocker();
    // Closes the view, also from beneath another one. If it is still appearing, it closes after that.
    void CloseBlocker();

private:
    Ref<ViewController> m_view;
    RunningSequence m_change; // waits for its turn
    PUBLISH(BlockerSpinnerView, Singleton<BlockerSpinnerView>, m_view)
};
