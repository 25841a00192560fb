#pragma once

#include "platform/motion/Tween.h"
#include "platform/objects/Component.h"
#include "platform/objects/Event.h"
#include "platform/objects/Math.h"
#include "ui/scrolling/RubberBand.h"
#include "ui/scrolling/TouchTrail.h"

class ClickableItem;
class ViewController;

// A vertical list that a finger moves: it flies on when let go, and springs back at its ends. The scroll offset is the
// container's local y, 0 at the start. `assets/templates/ui/scroll_list.json` brings the window and the touch surface.
class ScrollRectWithBounce : public Component {
public:
    // The container's new place, after each move by the finger or in flight.
    Event<Vector3> OnScroll;

    // At least the visible length.
    float GetContentLength() const { return m_contentLength; }
    void SetContentLength(float length) { m_contentLength = length; }
    float GetVisibleAreaLength() const { return m_visibleAreaLength; }
    void SetVisibleAreaLength(float length) { m_visibleAreaLength = length; }
    // From what the container shows.
    float MeasureContentLength() const;
    // For a content that grows at its start: what is on the screen stays there, also under a finger.
    void UpdateContentLength(float length);

    void ScrollToTop() { MoveUnderFinger(0); }
    // Not past the end.
    void SetScrollYPosition(float y);
    // Glides there, unless a finger moves the list.
    void ScrollToY(float y);
    void StopScrolling();

    bool IsScolling() const { return m_isScrolling; }
    // The last touch has moved the list or stopped it. What lies under the finger hears no click then.
    bool HasBeenScolling() const { return m_hasBeenScrolling; }

protected:
    void OnStart() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnUpdate() override;

private:
    void MeasureScreen();
    void BackgroundButtonDown();
    void BackgroundOverUpdate();
    void BackgroundButtonRelease();
    void ShowModal(ViewController& view);
    void TurnWheel(float notches);

    void TakeFinger();
    void LetGo();
    bool IsBehindPopup() const;
    Vector2 FingerPosition() const;
    float EndLimit() const;
    float GetPosition() const;
    void MoveContainer(float y);
    // A drag goes on from there.
    void MoveUnderFinger(float y);

    float m_contentLength = 600;
    float m_visibleAreaLength = 1;
    float m_deAccelerationRate = 0.85f; // of the speed, once a frame
    float m_thresholdBeforeSwipe = 1;   // how far a finger may tremble
    Ref<SceneObject> m_container;       // a child of this object
    Ref<ClickableItem> m_backgroundUIItem;
    bool m_allowModalScroll = false; // also while a popup is on top: for lists on popups
    bool m_fullScreenScroll = false; // as high as the screen without the menus' bars
    float m_fullScreenPadding = 0;   // taken off that height

    bool m_isHeld = false;      // a finger is down on it
    bool m_touchActive = false; // the finger moves the content
    Vector2 m_touchStartPosition{0, 0};
    float m_childStartPosition = 0;
    TouchTrail m_touchBuffer;
    float m_scrollVelocity = 0;
    RubberBand m_rubberBand;
    Tween m_glide;
    bool m_isScrolling = false;
    bool m_hasBeenScrolling = false;
    PUBLISH(ScrollRectWithBounce, Component, m_contentLength, m_visibleAreaLength, m_deAccelerationRate,
            m_thresholdBeforeSwipe, m_container, m_backgroundUIItem, m_allowModalScroll, m_fullScreenScroll,
            m_fullScreenPadding)
};
