/*
 * Finds the item nearest to this object and scrolls to the value that the area gives for it. A
 * release of the background item starts this as an animation, a press stops it so that it doesn't
 * work against the finger, and Refresh jumps there at once. Until Refresh has collected the items,
 * a release has no effect.
 */
#include "ui/toolbox/ScrollViewSnapper.h"

#include "platform/objects/SceneObject.h"
#include "platform/objects/Time.h"
#include "platform/touch/ClickableItem.h"
#include "ui/toolbox/ScrollableArea.h"

#include <cmath>

REGISTER_COMPONENT(ScrollViewSnapper)

void ScrollViewSnapper::OnWake()
{
    m_scrollView = GetComponent<ScrollableArea>();
    m_scrollView->GetBackgroundItem().OnRelease.Add(this, &ScrollViewSnapper::OnUp);
    m_scrollView->GetBackgroundItem().OnDown.Add(this, &ScrollViewSnapper::OnDown);
}

void ScrollViewSnapper::Refresh()
{
    m_scrollViewObjects.clear();
    const SceneObject& container = m_scrollView->GetContentContainer();
    for (size_t i = 0; i < container.GetChildCount(); ++i)
        m_scrollViewObjects.emplace_back(container.GetChild(i));
    StartSequence(ScrollToNearestItem(/*instant=*/true));
}

void ScrollViewSnapper::OnUp()
{
    if (GetObject().IsActive()) StartSequence(ScrollToNearestItem(/*instant=*/false));
}

Sequence ScrollViewSnapper::ScrollToNearestItem(bool instant)
{
    const auto distance = [&](const SceneObject& item) {
        return std::abs(m_scrollView->AlongAxis(item.GetTransform().GetPosition() - GetTransform().GetPosition()));
    };
    const SceneObject* nearest = nullptr;
    // Of two equally near items, the earlier one is kept.
    for (const Ref<SceneObject>& item : m_scrollViewObjects)
        if (item && (!nearest || distance(*item) < distance(*nearest))) nearest = item.Get();
    if (!nearest) co_return;

    const float target = m_scrollView->GetValueFor(nearest->GetTransform());
    const float start = m_scrollView->GetValue();
    // A lerp time of 0 skips the loop as `instant` does, so the division below never has a zero
    // divisor.
    for (float elapsed = 0; !instant && elapsed < m_lerpTime; elapsed += Time::Delta()) {
        m_scrollView->SetValue(Lerp(start, target, elapsed / m_lerpTime));
        co_await NextFrame();
    }
    // Inside the loop the elapsed time stays below the lerp time, so only this line reaches the
    // target exactly.
    m_scrollView->SetValue(target);
}
