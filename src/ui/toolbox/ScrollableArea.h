#pragma once

#include "platform/json/Record.h"
#include "platform/objects/Component.h"
#include "platform/objects/Math.h"

class ClickableItem;

// An area whose content a finger moves along one axis. The content has no momentum, and doesn't move beyond its ends.
class ScrollableArea : public Component {
public:
    enum class ScrollAxis { X, Y };

    SceneObject& GetContentContainer() const { return *m_contentContainer; }
    ClickableItem& GetBackgroundItem() const { return *m_backgroundItem; }
    float GetContentLength() const { return m_contentLength; }
    float GetVisibleAreaLength() const { return m_visibleAreaLength; }

    // 0 at the start, 1 at the end.
    float GetValue() const { return m_value; }
    void SetValue(float value);
    // The value at which an item of the content is at the start of the area, or as close to it as it can get.
    float GetValueFor(const Transform& item) const;
    float AlongAxis(Vector3 position) const { return m_scrollAxis == ScrollAxis::X ? position.x : position.y; }

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    void OnFingerDown();
    void FollowFinger();
    void OnFingerUp();
    float FingerPosition() const;
    // Towards its end, the content of a horizontal area moves left, and that of a vertical one up.
    float Direction() const { return m_scrollAxis == ScrollAxis::X ? -1.0f : 1.0f; }
    // How much of the content is outside the area; not positive if all of it fits.
    float HiddenLength() const { return m_contentLength - m_visibleAreaLength; }

    Ref<SceneObject> m_contentContainer;
    Ref<ClickableItem> m_backgroundItem;
    ScrollAxis m_scrollAxis = ScrollAxis::X;
    float m_contentLength = 1;
    float m_visibleAreaLength = 1;

    float m_value = 0;
    bool m_isHeld = false;
    float m_touchStart = 0;
    float m_valueAtStart = 0;
    PUBLISH(ScrollableArea, Component, m_contentContainer, m_backgroundItem, m_scrollAxis, m_contentLength,
            m_visibleAreaLength)
};
ENUMERATORS(ScrollableArea::ScrollAxis, X, Y)
