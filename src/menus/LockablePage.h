#pragma once

// Implemented by a component of a page of the menus. While the page is locked, a swipe doesn't leave it.
class LockablePage {
public:
    virtual ~LockablePage() = default;
    virtual bool IsPageLocked() const = 0;
};
