#pragma once

#include "platform/motion/Tween.h"
#include "platform/objects/Component.h"
#include "platform/objects/Event.h"
#include "platform/objects/Math.h"
#include "ui/scrolling/RubberBand.h"
#include "ui/scrolling/TouchTrail.h"

class ClickableItem;
class ViewController;

// A vertical list that a finger moves: it moves on when the finger is lifted, and springs back at its ends. The scroll
// offset is the container's local y, 0 at the start. `assets/templates/ui/scroll_list.json` is a list to start from,
// with the visible area and the touch surface.
class ScrollRectWithBounce : public Component {
public:
    // Raised with the container's new position whenever a finger, the wheel or its own momentum has moved it.
    Event<Vector3> OnScroll;

    // Callers set at least the visible length.
    float GetContentLength() const { return m_contentLength; }
    void SetContentLength(float length) { m_contentLength = length; }
    float GetVisibleAreaLength() const { return m_visibleAreaLength; }
    void SetVisibleAreaLength(float length) { m_visibleAreaLength = length; }
    // The height of all that the container shows now.
    float MeasureContentLength() const;
    // Sets the length after content was added at the start of the list: what is on the screen stays where it is, also
    // during a drag.
    void UpdateContentLength(float length);

    void ScrollToTop() { JumpTo(0); }
    // Jumps to the position, but not beyond the end of the list.
    void SetScrollYPosition(float y);
    // Scrolls to the same position with an animation. Does nothing while a finger moves the list.
    void ScrollToY(float y);
    void StopScrolling();

    bool IsScolling() const { return m_isScrolling; }
    // True if the last touch has moved the list or stopped it, and so isn't a click.
    bool HasBeenScolling() const { return m_hasBeenScrolling; }

protected:
    void OnStart() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnUpdate() override;

private:
    void FitToScreen();
    void BackgroundButtonDown();
    void BackgroundOverUpdate();
    void BackgroundButtonRelease();
    void ShowModal(ViewController& view); // a popup is about to open
    void ScrollByWheel(float notches);

    void BeginDrag();
    void EndTouch();
    bool IsBehindPopup() const;
    Vector2 FingerPosition() const;
    float EndLimit() const;
    float GetPosition() const;
    void MoveContainer(float y);
    void JumpTo(float y);

    float m_contentLength = 600;
    float m_visibleAreaLength = 1;
    float m_deAccelerationRate = 0.85f; // of the speed, once a frame
    float m_thresholdBeforeSwipe = 1;   // the distance that a finger may move without scrolling
    Ref<SceneObject> m_container;       // a child of this object
    Ref<ClickableItem> m_backgroundUIItem;
    bool m_allowModalScroll = false; // scrolls also while a popup is on top: for lists on popups
    bool m_fullScreenScroll = false; // makes the visible area as high as the screen without the menus' bars
    float m_fullScreenPadding = 0;   // taken off the height that `m_fullScreenScroll` sets

    bool m_isHeld = false;      // a finger is down on the list
    bool m_touchActive = false; // the finger moves the content
    Vector2 m_touchStartPosition{0, 0};
    float m_childStartPosition = 0; // of the container when the touch began, without the resistance at the ends
    TouchTrail m_touchBuffer;
    float m_scrollVelocity = 0;
    RubberBand m_rubberBand;
    Tween m_glide;              // the animation of `ScrollToY`
    bool m_isScrolling = false; // a finger, momentum or the spring at an end moves the list
    bool m_hasBeenScrolling = false;
    PUBLISH(ScrollRectWithBounce, Component, m_contentLength, m_visibleAreaLength, m_deAccelerationRate,
            m_thresholdBeforeSwipe, m_container, m_backgroundUIItem, m_allowModalScroll, m_fullScreenScroll,
            m_fullScreenPadding)
};
