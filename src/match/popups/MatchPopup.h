#pragma once

#include "platform/objects/Component.h"

class EndState;

// A popup that covers the whole match. `PopupManager` turns the popups' camera on before the popup opens. The popup
// turns that camera off when it closes.
class MatchPopup : public Component {
public:
    // `result` is null, except for the popup that shows the result of the match.
    virtual void ShowPopup(const EndState* result) = 0;

private:
    PUBLISH(MatchPopup, Component)
};
