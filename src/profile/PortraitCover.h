#pragma once

// A component's interface: what may stand before a player's picture, such as the guide's face.
class PortraitCover {
public:
    virtual ~PortraitCover() = default;
    // Shows it when it is due, or in any case; else it goes.
    virtual void ToggleActivation(bool forceShow) = 0;
};
