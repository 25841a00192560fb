#pragma once

// A component's interface: a page of the menus that can't always be left.
class PageHolder {
public:
    virtual ~PageHolder() = default;
    virtual bool IsPageLocked() const = 0;
};
