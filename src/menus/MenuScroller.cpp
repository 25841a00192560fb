#include "menus/MenuScroller.h"

#include "menus/PageHolder.h"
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

constexpr float Trembling = 5; // how far a finger may move while it taps

const ViewController* CurrentView()
{
    const NavigationManager* navigation = NavigationManager::Instance();
    return navigation ? navigation->CurrentView() : nullptr;
}

} // namespace

void MenuScroller::SetPageMargin(float margin)
{
    m_pageMargin = margin;
    PlacePages();
}

void MenuScroller::OnWake()
{
    Singleton::OnWake();
    for (const Ref<SceneObject>& page : m_views)
        m_viewControllers.emplace_back(page->GetComponent<ViewController>());
    PlacePages();
    ShowPage(m_currentPage, true);
    m_thresholdBeforeSwipe += Trembling;
}

void MenuScroller::PlacePages()
{
    m_maxContentSize = Offset(PageCount() - 1);
    for (int page = 0; page < PageCount(); ++page)
        m_views[static_cast<size_t>(page)]->GetTransform().SetLocalPosition({Offset(page), 0, -1});
    const bool moved = IsScolling();
    RestOnPage();
    if (moved) HidePages();
}

void MenuScroller::RestOnPage()
{
    StopDragging();
    KillTweens(m_container->GetTransform());
    m_isAnimating = m_isScrolling = false;
    m_scrollPosition = -Offset(m_currentPage);
    MoveContainer(m_scrollPosition);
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

float MenuScroller::GetPosition() const { return m_container->GetTransform().GetLocalPosition().x; }
void MenuScroller::MoveContainer(float x) { m_container->GetTransform().SetLocalPosition({x, 0, 1}); }

// ---- a finger ----

bool MenuScroller::IsLocked() const
{
    if (!m_isInteractionEnabled) return true;
    const ViewController* view = CurrentView();
    const auto* holder = m_views[static_cast<size_t>(m_currentPage)]->GetComponent<PageHolder>();
    return (view && view->isPopup) || (holder && holder->IsPageLocked());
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
    m_childStartPosition = GetPosition();
    m_tabBar->ScrollingStart();
    m_touchBuffer.Add(m_touchStartPosition.x);
}

void MenuScroller::Drag()
{
    constexpr float MarkerPart = 0.1f; // how much of the finger's way the marker moves, in the other direction

    if (IsLocked()) return;
    const Vector3 way = TouchPoint() - m_touchStartPosition;
    const float across = std::abs(way.x), along = std::abs(way.y);
    if (!m_isScrolling && (across <= m_thresholdBeforeSwipe || across <= along)) return;
    m_isScrolling = true;
    if (!std::exchange(m_touchActive, true)) EndClicks(*m_views[static_cast<size_t>(m_currentPage)]);
    m_touchBuffer.Add(TouchPoint().x);
    float x = m_childStartPosition + way.x;
    m_tabBar->MoveSelectionImage(Vector3(-way.x * MarkerPart, 0, 0));
    if (x > 0) x *= 0.5f;
    if (x < -m_maxContentSize) x -= 0.5f * (x + m_maxContentSize);
    MoveContainer(x);
}

void MenuScroller::Release()
{
    constexpr float Slow = 100;

    if (!m_isScrolling || IsLocked()) return StopScrolling();
    const float speed = m_touchBuffer.GetSpeed();
    m_scrollPosition = GetPosition();
    m_scrollVelocity = std::abs(speed);
    m_scrollVelocityDirection = speed < 0 || (speed == 0 && ClosestPage() > m_currentPage) ? -1.0f : 1.0f;
    StopDragging();
    const int page = SnapPage();
    m_tabBar->ChangeTabScrolling(page, false);
    m_currentPage = page;
    if (m_scrollVelocity < Slow) AnimateViews(page);
}

void MenuScroller::StopDragging()
{
    Touch::OnInputUpdate().Remove(this, &MenuScroller::Drag);
    m_touchActive = false;
}

// Whatever interrupts a swipe, no page stays half-way.
void MenuScroller::StopScrolling()
{
    const bool moved = m_touchActive;
    StopDragging();
    if (!moved) return;
    m_tabBar->ShowTab(m_currentPage, m_animationSpeed);
    AnimateViews(m_currentPage);
}

// What they opened would lie over the new page, which gets taps already.
void MenuScroller::EndClicksOnOtherPages(ClickableItem*)
{
    for (int page = 0; page < PageCount(); ++page)
        if (page != m_currentPage) EndClicks(*m_views[static_cast<size_t>(page)]);
}

// ---- the way to the page ----

int MenuScroller::ClosestPage() const
{
    int closest = std::max(0, m_currentPage - 1);
    for (int page = closest; page <= std::min(m_currentPage + 1, PageCount() - 1); ++page)
        if (std::abs(GetDistanceToPage(page)) < std::abs(GetDistanceToPage(closest))) closest = page;
    return closest;
}

int MenuScroller::SnapPage() const
{
    if (m_scrollVelocity < m_velocityThreachold) return ClosestPage();
    return std::clamp(m_currentPage + (m_scrollVelocityDirection < 0 ? 1 : -1), 0, PageCount() - 1);
}

void MenuScroller::OnUpdate()
{
    if (!IsScolling()) MakeRoot(); // does nothing if it is that already
    if (!m_isScrolling) return;
    UpdateVisiblePages();
    if (m_touchActive || m_scrollVelocityDirection == 0) return;
    Coast();
    MoveContainer(m_scrollPosition);
}

void MenuScroller::Coast()
{
    constexpr float SmoothTime = 0.1f;

    const float velocity = m_scrollVelocityDirection * m_scrollVelocity;
    m_scrollPosition += velocity * Time::Delta();
    const float target = -Offset(m_currentPage);
    if (!m_rubberActive && (m_scrollPosition - target) * m_scrollVelocityDirection > 0) {
        m_rubberActive = true;
        m_rubberBandVelocity = velocity;
        m_rubberBandTarget = target;
    }
    if (m_rubberActive) {
        m_scrollPosition =
            SmoothDamp(m_scrollPosition, m_rubberBandTarget, m_rubberBandVelocity, SmoothTime, Time::Delta());
        m_scrollVelocity = 0;
        // At the turning point it is slow as well, but far away.
        if (std::abs(m_rubberBandVelocity) >= 1 || std::abs(m_scrollPosition - m_rubberBandTarget) >= 1) return;
        m_scrollPosition = target;
        m_rubberActive = false;
    } else {
        m_scrollVelocity *= m_deAccelerationRate;
    }
    Settle();
}

// The slower the pages move, the more strongly the current one is drawn to its place.
void MenuScroller::Settle()
{
    constexpr float Near = 10;

    const float distance = GetDistanceToPage(m_currentPage);
    const float rate = m_scrollVelocity < 0.1f ? 10 : 2500 / (m_scrollVelocity + 1);
    m_scrollPosition -= distance * std::min(1.0f, rate * Time::Delta());
    if (std::abs(distance) >= Near) return;
    m_isScrolling = false;
    m_scrollPosition = -Offset(m_currentPage);
    HidePages();
}

void MenuScroller::AnimateViews(int page)
{
    if (m_isAnimating) return;
    StopDragging();
    m_isScrolling = false;
    m_isAnimating = true;
    const auto [first, last] = std::minmax(m_currentPage, page);
    for (int passed = first; passed <= last; ++passed)
        ShowPage(passed, true);
    m_currentPage = page;
    MoveLocalTo(m_container->GetTransform(), Axis::X, -Offset(page), m_animationSpeed, Ease::InOutCubic)
        .OnComplete(this, [this] {
            m_isAnimating = false;
            m_scrollPosition = GetPosition();
            HidePages();
        });
}

void MenuScroller::AnimateViewsAndTabBar(int page)
{
    if (!IsScolling()) m_tabBar->ChangeTabScrolling(page, true);
}

void MenuScroller::SetPage(int page)
{
    ShowPage(page, true);
    m_currentPage = page;
    RestOnPage();
    HidePages();
    m_tabBar->ShowTab(page, 0);
}

// ---- what is there ----

void MenuScroller::ShowPage(int page, bool show) { m_views[static_cast<size_t>(page)]->SetActive(show); }

void MenuScroller::UpdateVisiblePages()
{
    for (int page = std::max(0, m_currentPage - 1); page <= std::min(m_currentPage + 1, PageCount() - 1); ++page)
        ShowPage(page, std::abs(Offset(page) + GetPosition()) < InSight * (m_pageWidth + m_pageMargin));
}

void MenuScroller::HidePages()
{
    for (int page = 0; page < PageCount(); ++page)
        if (page != m_currentPage) ShowPage(page, false);
    MakeRoot();
}

// Replaces only another page: while a view lies above the pages, the root stays.
void MenuScroller::MakeRoot()
{
    NavigationManager* navigation = NavigationManager::Instance();
    if (!navigation || navigation->IsRunningViewAction()) return;
    const ViewController* shown = navigation->CurrentView();
    const Ref<ViewController>& view = m_viewControllers[static_cast<size_t>(m_currentPage)];
    const bool isPage = std::ranges::any_of(m_viewControllers, [&](const auto& page) { return page == shown; });
    if (isPage && view != shown) navigation->SetViewControllerAsRoot(*view);
}
