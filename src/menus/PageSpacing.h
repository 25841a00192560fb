#pragma once

#include "ui/fitting/screen/ScreenFitter.h"

class MenuScroller;

// Keeps the menus' pages so far apart that each becomes active before it comes into view, however wide the window is.
class PageSpacing : public ScreenFitter {
protected:
    void Fit() override;

private:
    Ref<MenuScroller> m_pager;
    PUBLISH(PageSpacing, ScreenFitter, m_pager)
};
