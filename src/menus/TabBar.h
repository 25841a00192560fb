#pragma once

#include "platform/objects/Math.h"
#include "platform/objects/Singleton.h"
#include "ui/scrolling/ScreenBar.h"

#include <vector>

class MenuScroller;
class TabBarButton;

// Has a button for each page, along the lower edge of the menus. The button of the current page is wider, and lies on a
// marker that moves a little while a finger swipes.
class TabBar : public Singleton<TabBar>, public ScreenBar {
public:
    // Marks the tab of `page`, and moves the pages there unless `animateView` is false. Does nothing while the player
    // can't change the page, for example while a popup is open.
    void ChangeTab(int page, bool animateView = true);
    // Does the same as `ChangeTab`.
    void ChangeTabScrolling(int page, bool animateView = true) { ChangeTab(page, animateView); }
    // Called by a tap on a tab: calls `ChangeTab`, unless the pages are moving or the tab is marked already.
    void ShowTabFromTabClick(int page, bool animateView = true);
    // Marks the tab of `page` without moving the pages.
    void ShowTab(int page, float duration);

    // Remembers where the marker is when a swipe begins.
    void ScrollingStart();
    // Places the marker at `motionDelta` from where it was when the swipe began.
    void MoveSelectionImage(Vector3 motionDelta);
    // Moves the marker to the tab of `page`. All durations are in seconds.
    void MoveSelectionImage(int page, float duration);
    // Makes room for the wider button of `page`.
    void RepositionButtons(int page, float duration);
    float GetHeightOfBackground() const override;

protected:
    void OnStart() override;

private:
    void Layout();

    Ref<SceneObject> m_selectImage; // the marker
    float m_selectedPadding = 40;   // by how much the current page's button is wider
    float m_animationSpeed = 0.3f;  // seconds
    float m_maxButtonWidth = 170;
    Ref<MenuScroller> m_menuScroller;
    std::vector<Ref<TabBarButton>> m_buttons; // by page
    Ref<SceneObject> m_background;
    float m_realScreenWidth = 0;
    Vector3 m_tabBarSelectStart{0, 0, 0}; // position of the marker when a swipe began
    int m_currentTab = 0;
    PUBLISH(TabBar, Singleton<TabBar>, m_selectImage, m_selectedPadding, m_animationSpeed, m_maxButtonWidth,
            m_menuScroller, m_buttons, m_background)
};
