#pragma once

// Implemented by a component of a page of the menus that the player can't always leave.
class LockablePage {
public:
    virtual ~LockablePage() = default;
    virtual bool IsPageLocked() const = 0;
};
