#pragma once

// Interface of a component that may cover a player's picture, for instance with the guide's face.
class PortraitCover {
public:
    virtual ~PortraitCover() = default;
    // Shows the cover if its own condition is met or `forceShow` is set, and hides it otherwise.
    virtual void ToggleActivation(bool forceShow) = 0;
};
