#include "ui/scrolling/ScrollRectWithBounce.h"

#include "platform/drawing/Camera.h"
#include "platform/drawing/Screen.h"
#include "platform/log/Debug.h"
#include "platform/motion/Tweens.h"
#include "platform/objects/Scenes.h"
#include "platform/objects/Time.h"
#include "platform/touch/ClickableItem.h"
#include "platform/touch/Touch.h"
#include "ui/display/DisplayUtils.h"
#include "ui/navigation/NavigationManager.h"
#include "ui/scrolling/EndClicks.h"
#include "ui/scrolling/ScreenBar.h"

#include <glm/common.hpp>

#include <algorithm>
#include <cmath>
#include <utility>

REGISTER_COMPONENT(ScrollRectWithBounce)

namespace {

constexpr float PartBeyondEnd = 0.4f; // how much of the finger's way the list follows beyond its ends
constexpr float RestSpeed = 5;        // units a second
constexpr float MinVisibleSpeed = 60; // units a second; a slower list seems to stand still, and can be tapped

} // namespace

void ScrollRectWithBounce::OnStart()
{
    if (NavigationManager* navigation = NavigationManager::Instance())
        navigation->OnModalWillShow.Add(this, &ScrollRectWithBounce::ShowModal);
    if (!m_fullScreenScroll) return;
    Screen::OnResized().Add(this, &ScrollRectWithBounce::FitToScreen);
    FitToScreen();
}

void ScrollRectWithBounce::FitToScreen()
{
    m_visibleAreaLength = Camera::Main()->GetExtents().Height() - m_fullScreenPadding;
    for (const ScreenBar* bar : Scenes::FindComponents<ScreenBar>(IncludeInactive))
        m_visibleAreaLength -= bar->GetHeightOfBackground();
}

void ScrollRectWithBounce::OnEnable()
{
    m_backgroundUIItem->OnDown.Add(this, &ScrollRectWithBounce::BackgroundButtonDown);
    m_backgroundUIItem->OnRelease.Add(this, &ScrollRectWithBounce::BackgroundButtonRelease);
    m_backgroundUIItem->OnWheel.Add(this, &ScrollRectWithBounce::ScrollByWheel);
}

void ScrollRectWithBounce::OnDisable()
{
    m_backgroundUIItem->OnDown.Remove(this, &ScrollRectWithBounce::BackgroundButtonDown);
    m_backgroundUIItem->OnRelease.Remove(this, &ScrollRectWithBounce::BackgroundButtonRelease);
    m_backgroundUIItem->OnWheel.Remove(this, &ScrollRectWithBounce::ScrollByWheel);
    EndTouch();
    KillTweens(*this);          // started by the wheel
    m_hasBeenScrolling = false; // no touch will reset it any more
}

void ScrollRectWithBounce::BackgroundButtonDown()
{
    m_hasBeenScrolling = false;
    if (IsBehindPopup()) return;
    const float speed = std::max(std::abs(m_scrollVelocity), std::abs(m_rubberBand.GetVelocity()));
    m_glide.Kill();
    KillTweens(*this); // started by the wheel
    m_scrollVelocity = 0;
    m_rubberBand.Release();

    m_touchStartPosition = FingerPosition();
    // Where the list would be if it followed the finger wholly, also beyond its ends.
    m_childStartPosition = RubberBand::Stretch(GetPosition(), /*lowest=*/0, EndLimit(), 1 / PartBeyondEnd);
    m_touchBuffer.Clear();
    m_touchBuffer.Add(m_touchStartPosition.y);
    m_isHeld = true;
    m_touchActive = m_isScrolling; // a list that still moves follows the finger at once
    if (m_isScrolling && speed > MinVisibleSpeed) BeginDrag();
    Touch::OnInputUpdate().Add(this, &ScrollRectWithBounce::BackgroundOverUpdate);
}

// Called in every frame while a finger is down on the list.
void ScrollRectWithBounce::BackgroundOverUpdate()
{
    if (IsBehindPopup()) return;
    const Vector2 finger = FingerPosition();
    const Vector2 travel = glm::abs(finger - m_touchStartPosition);
    if (std::max(travel.x, travel.y) > m_thresholdBeforeSwipe && travel.y > travel.x) BeginDrag();
    if (!m_touchActive) return;
    m_touchBuffer.Add(finger.y);
    const float pulled = m_childStartPosition + finger.y - m_touchStartPosition.y;
    MoveContainer(RubberBand::Stretch(pulled, /*lowest=*/0, EndLimit(), PartBeyondEnd));
    OnScroll(m_container->GetTransform().GetLocalPosition());
}

void ScrollRectWithBounce::BackgroundButtonRelease()
{
    if (!m_isHeld) return;
    EndTouch();
    m_scrollVelocity = m_touchBuffer.GetSpeed();
}

// Moves the list, but not beyond its ends, and without momentum: what is then under the mouse can be clicked at once.
void ScrollRectWithBounce::ScrollByWheel(float notches)
{
    constexpr float Notch = 100; // units

    if (m_isHeld || IsBehindPopup()) return;
    m_glide.Kill();
    StopScrolling();
    Tween(*this, /*duration=*/0.15f, Ease::OutQuad, [this, way = -notches * Notch, before = 0.0f](float done) mutable {
        const float step = way * (done - std::exchange(before, done));
        if (m_isScrolling) return; // the list is springing back from beyond an end
        MoveContainer(std::clamp(GetPosition() + step, 0.0f, EndLimit()));
        OnScroll(m_container->GetTransform().GetLocalPosition());
    });
}

void ScrollRectWithBounce::BeginDrag()
{
    m_isScrolling = m_touchActive = true;
    if (!std::exchange(m_hasBeenScrolling, true)) EndClicks(*m_container); // lifting the finger clicks nothing
}

// Ends a drag, too. The content stays where it is, or springs back from beyond an end.
void ScrollRectWithBounce::EndTouch()
{
    if (!m_isHeld) return;
    Touch::OnInputUpdate().Remove(this, &ScrollRectWithBounce::BackgroundOverUpdate);
    m_isHeld = m_touchActive = false;
}

// Called before a popup opens.
void ScrollRectWithBounce::ShowModal(ViewController& view)
{
    if (view.isPopup) EndTouch();
}

void ScrollRectWithBounce::StopScrolling()
{
    EndTouch();
    m_scrollVelocity = 0;
    m_isScrolling = GetPosition() < 0 || GetPosition() > EndLimit(); // beyond an end, the list still springs back
}

void ScrollRectWithBounce::OnUpdate()
{
    if (!m_isScrolling || m_touchActive) return;
    float y = GetPosition() + m_scrollVelocity * Time::Delta();
    m_rubberBand.Step(y, m_scrollVelocity, /*lowest=*/0, EndLimit());
    m_scrollVelocity *= m_deAccelerationRate;
    if (std::abs(m_scrollVelocity) < RestSpeed && !m_rubberBand.IsActive()) m_isScrolling = false;
    MoveContainer(y);
    OnScroll(m_container->GetTransform().GetLocalPosition());
}

float ScrollRectWithBounce::MeasureContentLength() const
{
    const float height = DisplayUtils::GetRendererBoundsInChildren(m_container->GetTransform()).GetSize().y;
    if (height > 0) return height;
    Debug::LogWarning("Unable to measure content length");
    return 0.9f * m_contentLength; // a guess: a little less than before
}

void ScrollRectWithBounce::UpdateContentLength(float length)
{
    const float change = length - m_contentLength;
    m_contentLength = length;
    JumpTo(GetPosition() + change); // the new content is above what the player sees, which stays in place
}

void ScrollRectWithBounce::SetScrollYPosition(float y) { JumpTo(std::min(y, EndLimit())); }

void ScrollRectWithBounce::ScrollToY(float y)
{
    if (m_touchActive) return;
    m_scrollVelocity = 0;
    m_glide = MoveLocalTo(m_container->GetTransform(), Axis::Y, std::min(y, EndLimit()), /*duration=*/0.4f);
}

bool ScrollRectWithBounce::IsBehindPopup() const
{
    if (m_allowModalScroll) return false;
    const NavigationManager* navigation = NavigationManager::Instance();
    const ViewController* view = navigation ? navigation->CurrentView() : nullptr;
    return view && view->isPopup;
}

Vector2 ScrollRectWithBounce::FingerPosition() const
{
    return Vector2(GetTransform().InverseTransformPoint(m_backgroundUIItem->GetTouchPoint()));
}

float ScrollRectWithBounce::EndLimit() const { return std::max(0.0f, m_contentLength - m_visibleAreaLength); }
float ScrollRectWithBounce::GetPosition() const { return m_container->GetTransform().GetLocalPosition().y; }

void ScrollRectWithBounce::MoveContainer(float y)
{
    const Vector3 position = m_container->GetTransform().GetLocalPosition();
    m_container->GetTransform().SetLocalPosition({position.x, y, position.z});
}

void ScrollRectWithBounce::JumpTo(float y)
{
    m_touchStartPosition.y -= y - GetPosition(); // a running drag continues from the new position
    MoveContainer(y);
}
