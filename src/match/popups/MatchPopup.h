#pragma once

#include "platform/objects/Component.h"

class EndState;

// What covers the whole table in a match. The popup camera is on by then, and the popup turns it off at its end.
class MatchPopup : public Component {
public:
    // Only the last one, which tells of it, has a result.
    virtual void ShowPopup(const EndState* result) = 0;

private:
    PUBLISH(MatchPopup, Component)
};
