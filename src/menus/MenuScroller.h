#pragma once

#include "platform/objects/Singleton.h"
#include "ui/scrolling/PageSwiper.h"
#include "ui/scrolling/TouchTrail.h"

#include <vector>

class ClickableItem;
class TabBar;
class ViewController;

// The pages of the menus lie side by side, and a finger or the tab bar moves from one to the next. When the pages come
// to rest, the view of the current one becomes the root of the navigation.
class MenuScroller : public Singleton<MenuScroller>, public PageSwiper {
public:
    // How far from the middle of the screen a page is active; 1 is the distance between two pages.
    static constexpr float ActiveWithin = 0.9f;

    float GetPageWidth() const { return m_pageWidth; }
    void SetPageMargin(float margin);
    int PageCount() const { return static_cast<int>(m_views.size()); }
    int GetCurrentPage() const { return m_currentPage; }

    bool IsScolling() const { return m_isAnimating || m_isScrolling; }
    bool IsAnimating() const { return m_isAnimating; }
    // Whether a finger or the tab bar may change the page.
    bool IsInteractionEnabled() const { return m_isInteractionEnabled; }
    void SetInteractionEnabled(bool enabled) { m_isInteractionEnabled = enabled; }
    // Whether a finger can't change the page: interaction is disabled, a popup is open, or the page forbids it.
    bool IsLocked() const;

    void SetPage(int page); // without animation
    // Moves the pages, but doesn't mark the tab: the tab bar has done so when it calls this. Does nothing while an
    // earlier call is moving the pages.
    void AnimateViews(int page);
    // Changes the page as a tap on its tab does. Does nothing while the pages move.
    void AnimateViewsAndTabBar(int page);
    // Ends a swipe: the pages move back to the current one.
    void StopScrolling() override;
    // The distance from the middle of the screen; negative if the page lies to the left. Wrong while a finger drags the
    // pages or `AnimateViews` moves them.
    float GetDistanceToPage(int page) const { return Offset(page) + m_scrollPosition; }
    float GetDistanceToClosestPage() const { return GetDistanceToPage(ClosestPage()); }

protected:
    void OnWake() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnUpdate() override;

private:
    float Offset(int page) const { return static_cast<float>(page) * (m_pageWidth + m_pageMargin); }
    void PositionPages();
    void JumpToCurrentPage();
    float GetContainerX() const;
    void SetContainerX(float x);

    void Press();
    void Drag();
    void Release();
    void OnModalWillShow(ViewController& popup) { StopScrolling(); }
    void StopDragging();
    Vector3 TouchPoint() const;
    void EndClicksOnOtherPages(ClickableItem*); // at each press, whatever is pressed

    int ClosestPage() const;
    int PageAfterSwipe() const;
    void MoveOnAfterSwipe();
    void PullToCurrentPage();
    void UpdateVisiblePages();
    void SetPageActive(int page, bool active);
    void HideOtherPages();
    void MakeCurrentPageRoot();

    float m_pageWidth = 600;
    float m_pageMargin = 10;               // free space between two pages
    std::vector<Ref<SceneObject>> m_views; // each with a `ViewController`
    float m_animationSpeed = 0.3f;         // seconds for a change of the page
    float m_velocityThreachold = 1000;     // speed from which a swipe always leads to the next page
    float m_deAccelerationRate = 0.85f;    // the part of the speed that is left after a frame
    float m_thresholdBeforeSwipe = 1;      // how far a finger moves before it swipes
    int m_currentPage = 2;                 // the home page
    Ref<SceneObject> m_container;
    Ref<TabBar> m_tabBar;
    Ref<ClickableItem> backgroundUIItem; // its touches swipe the pages

    std::vector<Ref<ViewController>> m_viewControllers; // of the pages
    float m_maxContentSize = 0;                         // distance from the first page to the last
    bool m_touchActive = false;                         // a finger drags the pages
    Vector3 m_touchStartPosition{0, 0, 0};
    float m_childStartPosition = 0;      // x of the container when the finger came down
    float m_scrollPosition = 0;          // x of the container; outdated during a drag and `AnimateViews`
    float m_scrollVelocity = 0;          // never negative
    float m_scrollVelocityDirection = 0; // 1: to the right, -1: to the left, 0: no swipe yet
    TouchTrail m_touchBuffer;            // measures the speed of the finger
    // The rubber band pulls the pages back once they have moved past the current one.
    float m_rubberBandVelocity = 0;
    float m_rubberBandTarget = 0;
    bool m_rubberActive = false;
    bool m_isScrolling = false; // a swipe moves the pages; `AnimateViews` ends it
    bool m_isAnimating = false; // by `AnimateViews`
    bool m_isInteractionEnabled = true;
    PUBLISH(MenuScroller, Singleton<MenuScroller>, m_pageWidth, m_pageMargin, m_views, m_animationSpeed,
            m_velocityThreachold, m_deAccelerationRate, m_thresholdBeforeSwipe, m_currentPage, m_container, m_tabBar,
            backgroundUIItem)
};
