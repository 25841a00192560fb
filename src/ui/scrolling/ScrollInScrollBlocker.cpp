/*
 * Decides once per touch whether a drag belongs to the vertical list or to the pager. A press
 * stores the finger's position and subscribes to input updates. The first update that finds the
 * finger beyond the threshold stops one of the two and ends the subscription. `m_isDeciding` is
 * true just while that subscription exists.
 */
#include "ui/scrolling/ScrollInScrollBlocker.h"

#include "platform/objects/Scenes.h"
#include "platform/touch/ClickableItem.h"
#include "platform/touch/Touch.h"
#include "ui/navigation/NavigationManager.h"
#include "ui/scrolling/PageSwiper.h"
#include "ui/scrolling/ScrollRectWithBounce.h"

#include <glm/common.hpp>

#include <algorithm>

REGISTER_COMPONENT(ScrollInScrollBlocker)

void ScrollInScrollBlocker::OnEnable()
{
    m_uiItem->OnDown.Add(this, &ScrollInScrollBlocker::OnDownScrollRect);
    m_uiItem->OnRelease.Add(this, &ScrollInScrollBlocker::OnRelease);
}

void ScrollInScrollBlocker::OnDisable()
{
    m_uiItem->OnDown.Remove(this, &ScrollInScrollBlocker::OnDownScrollRect);
    m_uiItem->OnRelease.Remove(this, &ScrollInScrollBlocker::OnRelease);
    OnRelease();
}

void ScrollInScrollBlocker::OnDownScrollRect()
{
    const NavigationManager* navigation = NavigationManager::Instance();
    // While a popup is on top, neither the list nor the pager is stopped from here.
    if (navigation && navigation->CurrentView() && navigation->CurrentView()->isPopup) return;
    m_startPosition = FingerPosition();
    m_isDeciding = true;
    Touch::OnInputUpdate().Add(this, &ScrollInScrollBlocker::BackgroundOverUpdate);
}

void ScrollInScrollBlocker::OnRelease()
{
    // The release after a decision, or after a press that was ignored, finds nothing to remove.
    if (!m_isDeciding) return;
    m_isDeciding = false;
    Touch::OnInputUpdate().Remove(this, &ScrollInScrollBlocker::BackgroundOverUpdate);
}

void ScrollInScrollBlocker::BackgroundOverUpdate()
{
    // With a threshold of 1, a travel of (3, 2) is decided as horizontal, and (0.5, 1) isn't
    // decided yet.
    const Vector2 travel = glm::abs(FingerPosition() - m_startPosition);
    if (std::max(travel.x, travel.y) <= m_threshold) return;
    DecideScrollDirection(travel);
    OnRelease(); // the decision holds for the rest of the drag
}

// An exact diagonal counts as vertical.
void ScrollInScrollBlocker::DecideScrollDirection(Vector2 travel) { TurnOnScrollRect(travel.x > travel.y); }

// Leaves the drag to the pager or to the list by stopping the other of the two.
void ScrollInScrollBlocker::TurnOnScrollRect(bool horizontal)
{
    if (horizontal)
        m_verticalScroll->StopScrolling();
    else if (auto* pager = Scenes::FindComponent<PageSwiper>())
        pager->StopScrolling();
}

Vector2 ScrollInScrollBlocker::FingerPosition() const
{
    return Vector2(GetTransform().InverseTransformPoint(m_uiItem->GetTouchPoint()));
}
