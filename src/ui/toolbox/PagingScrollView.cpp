#include "ui/toolbox/PagingScrollView.h"

#include "platform/motion/Tween.h"
#include "platform/objects/SceneObject.h"
#include "platform/objects/Time.h"
#include "platform/touch/ClickableItem.h"
#include "platform/touch/Touch.h"
#include "ui/scrolling/EndClicks.h"
#include "ui/toolbox/PageDots.h"

#include <algorithm>
#include <cmath>
#include <utility>

REGISTER_COMPONENT(PagingScrollView)

namespace {

constexpr float PartBeyondEnd = 0.5f;     // how much of the finger's way the pages follow beyond their ends
constexpr float DecelerationRate = 0.95f; // of the speed, once a frame
constexpr float TapTolerance = 8;         // the distance that a finger may move in a tap

} // namespace

void PagingScrollView::SetPageWidth(float width)
{
    m_pageWidth = width;
    UpdateMaxContentSize();
}

void PagingScrollView::SetPageMargin(float margin)
{
    m_pageMargin = margin;
    UpdateMaxContentSize();
}

void PagingScrollView::SetPageCount(int count)
{
    m_pageCount = count;
    UpdateMaxContentSize();
    for (size_t i = 0; i < m_activePageList.size(); ++i)
        if (m_activePageList[i]) RecyclePage(static_cast<int>(i));
    m_activePageList.assign(static_cast<size_t>(count), nullptr);
    if (m_pageDots) m_pageDots->SetPageCount(count);
}

void PagingScrollView::UpdateMaxContentSize() { m_maxContentSize = PagePosition(m_pageCount - 1); }

void PagingScrollView::OnStart()
{
    if (m_activePageList.empty()) SetPageCount(m_pageCount);
}

void PagingScrollView::OnEnable()
{
    if (!backgroundUIItem) return;
    backgroundUIItem->OnDown.Add(this, &PagingScrollView::OnFingerDown);
    backgroundUIItem->OnRelease.Add(this, &PagingScrollView::OnFingerUp);
}

void PagingScrollView::OnDisable()
{
    if (!backgroundUIItem) return;
    backgroundUIItem->OnDown.Remove(this, &PagingScrollView::OnFingerDown);
    backgroundUIItem->OnRelease.Remove(this, &PagingScrollView::OnFingerUp);
    EndTouch();
}

void PagingScrollView::OnFingerDown()
{
    KillTweens(m_container->GetTransform());
    m_scrollVelocity = 0;
    m_rubberBand.Release();
    m_touchStartPosition = FingerPosition();
    // Where the pages would be if they followed the finger wholly, also beyond their ends.
    m_childStartPosition = RubberBand::Stretch(GetPosition(), LastPosition(), /*highest=*/0, 1 / PartBeyondEnd);
    m_touchBuffer.Clear();
    m_touchBuffer.Add(m_touchStartPosition);
    m_touchActive = true;
    m_hasMoved = false;
    Touch::OnInputUpdate().Add(this, &PagingScrollView::FollowFinger);
}

void PagingScrollView::FollowFinger()
{
    const float finger = FingerPosition();
    m_touchBuffer.Add(finger);
    if (std::abs(finger - m_touchStartPosition) > TapTolerance && !std::exchange(m_hasMoved, true))
        EndClicks(*m_container);
    const float pulled = m_childStartPosition + finger - m_touchStartPosition;
    MoveContainer(RubberBand::Stretch(pulled, LastPosition(), /*highest=*/0, PartBeyondEnd));
}

void PagingScrollView::OnFingerUp()
{
    if (!m_touchActive) return;
    EndTouch();
    m_scrollVelocity = m_touchBuffer.GetSpeed();
}

void PagingScrollView::EndTouch()
{
    if (!m_touchActive) return;
    Touch::OnInputUpdate().Remove(this, &PagingScrollView::FollowFinger);
    m_touchActive = false;
}

void PagingScrollView::OnUpdate()
{
    UpdateVisiblePages();
    if (m_touchActive) return;
    float x = GetPosition() + m_scrollVelocity * Time::Delta();
    if (!m_rubberBand.Step(x, m_scrollVelocity, LastPosition(), /*highest=*/0)) m_scrollVelocity *= DecelerationRate;
    if (!m_rubberBand.IsActive()) x -= StepToNearestPage(x);
    if (x != GetPosition()) MoveContainer(x);
}

// Returns the distance to move in this frame. The slower the content moves, the stronger the nearest page pulls it.
float PagingScrollView::StepToNearestPage(float x) const
{
    constexpr float MaxPull = 10; // of the distance, in a second; reached below 250 units a second
    if (m_pageCount == 0) return 0;
    const float distance = PagePosition(NearestPage(x)) + x; // from the middle to the nearest page
    if (std::abs(distance) < 0.01f) return distance;
    const float pull = std::min(MaxPull, 2500 / (std::abs(m_scrollVelocity) + 1));
    return distance * std::min(1.0f, pull * Time::Delta());
}

// `PagePosition(i) + GetPosition()` is how far page i is from the middle: negative on the left.
void PagingScrollView::UpdateVisiblePages()
{
    for (int i = 0; i < m_pageCount; ++i) {
        const bool isInSight = std::abs(PagePosition(i) + GetPosition()) < m_pageWidth + m_pageMargin;
        const bool isBuilt = static_cast<bool>(m_activePageList[static_cast<size_t>(i)]);
        if (isInSight && !isBuilt) SetupPage(i);
        if (!isInSight && isBuilt) RecyclePage(i);
    }
    if (m_pageDots) m_pageDots->SetActivePage(GetCurrentPage());
}

void PagingScrollView::SetupPage(int index)
{
    SceneObject& page = GetNewPage();
    page.GetTransform().SetLocalPosition({PagePosition(index), 0, -1});
    OnPageWillShow(page, index);
    m_activePageList[static_cast<size_t>(index)] = page;
}

void PagingScrollView::RecyclePage(int index)
{
    Ref<SceneObject>& page = m_activePageList[static_cast<size_t>(index)];
    page->SetActive(false);
    m_reusablePageCache.push_back(std::exchange(page, nullptr));
}

SceneObject& PagingScrollView::GetNewPage()
{
    if (m_reusablePageCache.empty()) return SceneObject::Instantiate(*m_pageTemplate, m_container.Get());
    SceneObject& page = *m_reusablePageCache.back();
    m_reusablePageCache.pop_back();
    page.SetActive(true);
    return page;
}

int PagingScrollView::GetCurrentPage() const { return NearestPage(GetPosition()); }

int PagingScrollView::NearestPage(float x) const
{
    int nearest = -1;
    for (int i = 0; i < m_pageCount; ++i)
        if (nearest < 0 || std::abs(PagePosition(i) + x) < std::abs(PagePosition(nearest) + x)) nearest = i;
    return nearest;
}

float PagingScrollView::LastPosition() const { return -std::max(0.0f, m_maxContentSize); }
// The container's x: 0 while the first page is in the middle, and minus `PagePosition` of a later one.
float PagingScrollView::GetPosition() const { return m_container->GetTransform().GetLocalPosition().x; }

void PagingScrollView::MoveContainer(float x)
{
    const Vector3 position = m_container->GetTransform().GetLocalPosition();
    m_container->GetTransform().SetLocalPosition({x, position.y, position.z});
}

float PagingScrollView::FingerPosition() const
{
    return GetTransform().InverseTransformPoint(backgroundUIItem->GetTouchPoint()).x;
}
