#pragma once

#include "platform/objects/Component.h"

class EndState;

// A popup that covers the whole match. The popup camera is already on when it opens, and the popup turns it off when it
// closes.
class MatchPopup : public Component {
public:
    // `result` is null, except for the popup that shows the result of the match.
    virtual void ShowPopup(const EndState* result) = 0;

private:
    PUBLISH(MatchPopup, Component)
};
