#pragma once

// A component's interface: a bar along the upper or lower edge of the menus, which full-screen lists leave free.
class ScreenBar {
public:
    virtual ~ScreenBar() = default;
    virtual float GetHeightOfBackground() const = 0;
};
