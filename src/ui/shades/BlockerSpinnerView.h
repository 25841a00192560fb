#pragma once

#include "platform/objects/Singleton.h"

class ViewController;

// A view that blocks the screen with a spinner while something is waited for.
class BlockerSpinnerView : public Singleton<BlockerSpinnerView> {
public:
    void ShowBlocker();
    // Once it has appeared, if it is on its way; also from beneath another view.
    void CloseBlocker();

private:
    Ref<ViewController> m_view;
    RunningSequence m_change; // waits for its turn
    PUBLISH(BlockerSpinnerView, Singleton<BlockerSpinnerView>, m_view)
};
