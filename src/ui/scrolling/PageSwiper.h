#pragma once

// A component's interface: the menus' pager, which a finger moves sideways, also over the lists on its pages.
class PageSwiper {
public:
    virtual ~PageSwiper() = default;
    // Stops following the finger.
    virtual void StopScrolling() = 0;
};
