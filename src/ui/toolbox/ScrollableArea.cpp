/*
 * Turns a value from 0 to 1 into the container's position along one axis, and finger movement into
 * that value. A press stores the finger's position and the value; until the release, each input
 * update computes the value anew from these two, so no rounding errors add up.
 */
#include "ui/toolbox/ScrollableArea.h"

#include "platform/objects/SceneObject.h"
#include "platform/touch/ClickableItem.h"
#include "platform/touch/Touch.h"

#include <algorithm>

REGISTER_COMPONENT(ScrollableArea)

void ScrollableArea::SetValue(float value)
{
    m_value = std::clamp(value, 0.0f, 1.0f);
    Transform& container = m_contentContainer->GetTransform();
    Vector3 position = container.GetLocalPosition();
    float& positionAlongAxis = m_scrollAxis == ScrollAxis::X ? position.x : position.y;
    // With a content length of 1000 and a visible length of 400, the value 0.5 puts a horizontal
    // container at x -300.
    positionAlongAxis = Direction() * m_value * HiddenLength();
    container.SetLocalPosition(position);
}

float ScrollableArea::GetValueFor(const Transform& item) const
{
    if (HiddenLength() <= 0) return 0;
    // The reverse of SetValue: with 600 hidden, a horizontal item at x 300 gives 0.5, and one at
    // 900 is held at 1.
    return std::clamp(-Direction() * AlongAxis(item.GetLocalPosition()) / HiddenLength(), 0.0f, 1.0f);
}

void ScrollableArea::OnEnable()
{
    m_backgroundItem->OnDown.Add(this, &ScrollableArea::OnFingerDown);
    m_backgroundItem->OnRelease.Add(this, &ScrollableArea::OnFingerUp);
}

void ScrollableArea::OnDisable()
{
    m_backgroundItem->OnDown.Remove(this, &ScrollableArea::OnFingerDown);
    m_backgroundItem->OnRelease.Remove(this, &ScrollableArea::OnFingerUp);
    // Ends a touch that is still held, as the release is no longer heard.
    OnFingerUp();
}

void ScrollableArea::OnFingerDown()
{
    // Content that fits can't be dragged, and FollowFinger divides by this length.
    if (HiddenLength() <= 0) return;
    m_touchStart = FingerPosition();
    m_valueAtStart = m_value;
    m_isHeld = true;
    Touch::OnInputUpdate().Add(this, &ScrollableArea::FollowFinger);
}

void ScrollableArea::FollowFinger()
{
    SetValue(m_valueAtStart + Direction() * (FingerPosition() - m_touchStart) / HiddenLength());
}

void ScrollableArea::OnFingerUp()
{
    if (!m_isHeld) return;
    m_isHeld = false;
    Touch::OnInputUpdate().Remove(this, &ScrollableArea::FollowFinger);
}

float ScrollableArea::FingerPosition() const
{
    return AlongAxis(GetTransform().InverseTransformPoint(m_backgroundItem->GetTouchPoint()));
}
