#include "menus/MenuScroller.h"

#include "menus/LockablePage.h"
#include "menus/TabBar.h"
#include "platform/motion/SmoothDamp.h"
#include "platform/motion/Tweens.h"
#include "platform/objects/SceneObject.h"
#include "platform/objects/Time.h"
#include "platform/touch/ClickableItem.h"
#include "platform/touch/Touch.h"
#include "ui/navigation/NavigationManager.h"
#include "ui/scrolling/EndClicks.h"

#include <algorithm>
#include <cmath>
#include <utility>

REGISTER_COMPONENT(MenuScroller)

namespace {

constexpr float TapTolerance = 5; // how far a finger may move while it taps

const ViewController* CurrentView()
{
    const NavigationManager* navigation = NavigationManager::Instance();
    return navigation ? navigation->CurrentView() : nullptr;
}

} // namespace

void MenuScroller::SetPageMargin(float margin)
{
    m_pageMargin = margin;
    PositionPages();
}

void MenuScroller::OnWake()
{
    Singleton::OnWake();
    for (const Ref<SceneObject>& page : m_views)
        m_viewControllers.emplace_back(page->GetComponent<ViewController>());
    PositionPages();
    SetPageActive(m_currentPage, true);
    m_thresholdBeforeSwipe += TapTolerance; // a finger that moves less still taps
}

void MenuScroller::PositionPages()
{
    m_maxContentSize = Offset(PageCount() - 1);
    // The pages' z of -1 makes up for the container's z of 1.
    for (int page = 0; page < PageCount(); ++page)
        m_views[static_cast<size_t>(page)]->GetTransform().SetLocalPosition({Offset(page), 0, -1});
    const bool wasMoving = IsScolling();
    JumpToCurrentPage(); // ends the movement
    if (wasMoving) HideOtherPages();
}

void MenuScroller::JumpToCurrentPage()
{
    StopDragging();
    KillTweens(m_container->GetTransform());
    m_isAnimating = m_isScrolling = false;
    m_scrollPosition = -Offset(m_currentPage);
    SetContainerX(m_scrollPosition);
}

void MenuScroller::OnEnable()
{
    backgroundUIItem->OnDown.Add(this, &MenuScroller::Press);
    backgroundUIItem->OnRelease.Add(this, &MenuScroller::Release);
    Touch::OnPress().Add(this, &MenuScroller::EndClicksOnOtherPages);
    if (NavigationManager* navigation = NavigationManager::Instance())
        navigation->OnModalWillShow.Add(this, &MenuScroller::OnModalWillShow);
}

void MenuScroller::OnDisable()
{
    backgroundUIItem->OnDown.Remove(this, &MenuScroller::Press);
    backgroundUIItem->OnRelease.Remove(this, &MenuScroller::Release);
    Touch::OnPress().Remove(this, &MenuScroller::EndClicksOnOtherPages);
    if (NavigationManager* navigation = NavigationManager::Instance())
        navigation->OnModalWillShow.Remove(this, &MenuScroller::OnModalWillShow);
    StopDragging();
}

float MenuScroller::GetContainerX() const { return m_container->GetTransform().GetLocalPosition().x; }
void MenuScroller::SetContainerX(float x) { m_container->GetTransform().SetLocalPosition({x, 0, 1}); }

// ---- swipes ----

bool MenuScroller::IsLocked() const
{
    if (!m_isInteractionEnabled) return true;
    const ViewController* view = CurrentView();
    const auto* lockable = m_views[static_cast<size_t>(m_currentPage)]->GetComponent<LockablePage>();
    return (view && view->isPopup) || (lockable && lockable->IsPageLocked());
}

Vector3 MenuScroller::TouchPoint() const
{
    return GetTransform().InverseTransformPoint(backgroundUIItem->GetTouchPoint());
}

void MenuScroller::Press()
{
    if (m_isAnimating || IsLocked()) return;
    m_touchBuffer.Clear();
    m_scrollVelocity = 0;
    m_rubberActive = false;
    StopDragging();
    Touch::OnInputUpdate().Add(this, &MenuScroller::Drag);
    m_touchStartPosition = TouchPoint();
    m_childStartPosition = GetContainerX();
    m_tabBar->ScrollingStart();
    m_touchBuffer.Add(m_touchStartPosition.x);
}

void MenuScroller::Drag()
{
    // While the finger moves, the tab bar's marker moves the other way, by this fraction of the distance.
    constexpr float MarkerPart = 0.1f;

    if (IsLocked()) return;
    const Vector3 way = TouchPoint() - m_touchStartPosition;
    const float horizontal = std::abs(way.x), vertical = std::abs(way.y);
    if (!m_isScrolling && (horizontal <= m_thresholdBeforeSwipe || horizontal <= vertical)) return;
    m_isScrolling = true;
    // The press that has become a swipe isn't a click any more.
    if (!std::exchange(m_touchActive, true)) EndClicks(*m_views[static_cast<size_t>(m_currentPage)]);
    m_touchBuffer.Add(TouchPoint().x);
    float x = m_childStartPosition + way.x;
    m_tabBar->MoveSelectionImage(Vector3(-way.x * MarkerPart, 0, 0));
    // Beyond the first and the last page, the pages follow the finger at half its speed.
    if (x > 0) x *= 0.5f;
    if (x < -m_maxContentSize) x -= 0.5f * (x + m_maxContentSize);
    SetContainerX(x);
}

void MenuScroller::Release()
{
    constexpr float SlowSpeed = 100; // below this speed, the pages are animated instead of moving on

    if (!m_isScrolling || IsLocked()) return StopScrolling();
    const float speed = m_touchBuffer.GetSpeed();
    m_scrollPosition = GetContainerX();
    m_scrollVelocity = std::abs(speed);
    // If the finger had stopped before it was lifted, the pages move towards the closest one.
    // A direction of -1 is to the left, and brings the next page.
    m_scrollVelocityDirection = speed < 0 || (speed == 0 && ClosestPage() > m_currentPage) ? -1.0f : 1.0f;
    StopDragging();
    const int page = PageAfterSwipe();
    m_tabBar->ChangeTabScrolling(page, /*animateView=*/false); // the pages are moving already
    m_currentPage = page;
    if (m_scrollVelocity < SlowSpeed) AnimateViews(page);
}

void MenuScroller::StopDragging()
{
    Touch::OnInputUpdate().Remove(this, &MenuScroller::Drag);
    m_touchActive = false;
}

void MenuScroller::StopScrolling()
{
    const bool wasDragging = m_touchActive;
    StopDragging();
    if (!wasDragging) return;
    m_tabBar->ShowTab(m_currentPage, m_animationSpeed);
    AnimateViews(m_currentPage);
}

// While the pages move, the new page gets taps already. A click that ends on the old page could open something over the
// new one.
void MenuScroller::EndClicksOnOtherPages(ClickableItem*)
{
    for (int page = 0; page < PageCount(); ++page)
        if (page != m_currentPage) EndClicks(*m_views[static_cast<size_t>(page)]);
}

// ---- coming to rest on a page ----

// Only the current page and its neighbours can be the closest one.
int MenuScroller::ClosestPage() const
{
    int closest = std::max(0, m_currentPage - 1);
    for (int page = closest; page <= std::min(m_currentPage + 1, PageCount() - 1); ++page)
        if (std::abs(GetDistanceToPage(page)) < std::abs(GetDistanceToPage(closest))) closest = page;
    return closest;
}

// A slow swipe leads to the closest page, a fast one to the neighbour: a swipe to the left leads to the page on the
// right.
int MenuScroller::PageAfterSwipe() const
{
    if (m_scrollVelocity < m_velocityThreachold) return ClosestPage();
    return std::clamp(m_currentPage + (m_scrollVelocityDirection < 0 ? 1 : -1), 0, PageCount() - 1);
}

void MenuScroller::OnUpdate()
{
    if (!IsScolling()) MakeCurrentPageRoot(); // each frame, as an open popup may have prevented it
    if (!m_isScrolling) return;
    UpdateVisiblePages();
    if (m_touchActive || m_scrollVelocityDirection == 0) return;
    MoveOnAfterSwipe();
    SetContainerX(m_scrollPosition);
}

// Moves the pages on after the finger was lifted. Once they have moved past the current page, a "rubber band" pulls
// them back.
void MenuScroller::MoveOnAfterSwipe()
{
    constexpr float SmoothTime = 0.1f;

    const float velocity = m_scrollVelocityDirection * m_scrollVelocity;
    m_scrollPosition += velocity * Time::Delta();
    const float target = -Offset(m_currentPage);
    const bool isPastPage = (m_scrollPosition - target) * m_scrollVelocityDirection > 0;
    if (!m_rubberActive && isPastPage) {
        m_rubberActive = true;
        m_rubberBandVelocity = velocity;
        m_rubberBandTarget = target;
    }
    if (m_rubberActive) {
        // Also updates `m_rubberBandVelocity`.
        m_scrollPosition =
            SmoothDamp(m_scrollPosition, m_rubberBandTarget, m_rubberBandVelocity, SmoothTime, Time::Delta());
        m_scrollVelocity = 0;
        // At its turning point the rubber band is slow, too, but far from its target.
        if (std::abs(m_rubberBandVelocity) >= 1 || std::abs(m_scrollPosition - m_rubberBandTarget) >= 1) return;
        m_scrollPosition = target;
        m_rubberActive = false;
    } else {
        m_scrollVelocity *= m_deAccelerationRate;
    }
    PullToCurrentPage();
}

// The slower the pages move, the more strongly the current one is pulled to the middle.
void MenuScroller::PullToCurrentPage()
{
    constexpr float NearDistance = 10; // so near that the page may jump to the middle

    const float distance = GetDistanceToPage(m_currentPage);
    // The speed of the pull, in distances a second.
    const float rate = m_scrollVelocity < 0.1f ? 10 : 2500 / (m_scrollVelocity + 1);
    m_scrollPosition -= distance * std::min(1.0f, rate * Time::Delta());
    if (std::abs(distance) >= NearDistance) return;
    m_isScrolling = false;
    m_scrollPosition = -Offset(m_currentPage);
    HideOtherPages();
}

void MenuScroller::AnimateViews(int page)
{
    if (m_isAnimating) return;
    StopDragging();
    m_isScrolling = false;
    m_isAnimating = true;
    const auto [first, last] = std::minmax(m_currentPage, page);
    for (int passed = first; passed <= last; ++passed)
        SetPageActive(passed, true);
    m_currentPage = page;
    MoveLocalTo(m_container->GetTransform(), Axis::X, -Offset(page), m_animationSpeed, Ease::InOutCubic)
        .OnComplete(this, [this] {
            m_isAnimating = false;
            m_scrollPosition = GetContainerX();
            HideOtherPages();
        });
}

// The tab bar marks the tab, then calls `AnimateViews`.
void MenuScroller::AnimateViewsAndTabBar(int page)
{
    if (!IsScolling()) m_tabBar->ChangeTabScrolling(page);
}

void MenuScroller::SetPage(int page)
{
    SetPageActive(page, true);
    m_currentPage = page;
    JumpToCurrentPage();
    HideOtherPages();
    m_tabBar->ShowTab(page, /*duration=*/0);
}

// ---- active pages ----

void MenuScroller::SetPageActive(int page, bool active) { m_views[static_cast<size_t>(page)]->SetActive(active); }

// Makes a page active just before it comes into view.
void MenuScroller::UpdateVisiblePages()
{
    for (int page = std::max(0, m_currentPage - 1); page <= std::min(m_currentPage + 1, PageCount() - 1); ++page)
        SetPageActive(page, std::abs(Offset(page) + GetContainerX()) < ActiveWithin * (m_pageWidth + m_pageMargin));
}

// Also makes the current page the root, as the pages are at rest now.
void MenuScroller::HideOtherPages()
{
    for (int page = 0; page < PageCount(); ++page)
        if (page != m_currentPage) SetPageActive(page, false);
    MakeCurrentPageRoot();
}

// Does nothing while a view lies above the pages.
void MenuScroller::MakeCurrentPageRoot()
{
    NavigationManager* navigation = NavigationManager::Instance();
    if (!navigation || navigation->IsRunningViewAction()) return;
    const ViewController* shown = navigation->CurrentView();
    const Ref<ViewController>& view = m_viewControllers[static_cast<size_t>(m_currentPage)];
    const bool isPage = std::ranges::any_of(m_viewControllers, [&](const auto& page) { return page == shown; });
    if (isPage && view != shown) navigation->SetViewControllerAsRoot(*view);
}
