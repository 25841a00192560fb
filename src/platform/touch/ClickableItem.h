#pragma once

#include "platform/objects/Component.h"
#include "platform/objects/Event.h"
#include "platform/objects/Math.h"

#include <utility>

// Something that can be touched: a button, a tile, the background of a list. Its area is the `BoxCollider` on its
// object, seen by an `InputCamera`; the nearest item gets the touch. Boxes without an item let touches through.
//
//     m_playButton->OnClick.Add(this, &MainView::Play);
//     cell->OnClick.Add(this, [this, index] { Select(index); });
class ClickableItem : public Component {
public:
    Event<> OnDown;
    // The finger slid off, or the item was switched off, so this is no click any more; `OnRelease` still follows.
    Event<> OnUp;
    // The finger was lifted without having slid off.
    Event<> OnClick;
    // The finger that went down on it is lifted, wherever it is by now; after `OnClick`. Comes even if the item was
    // switched off meanwhile.
    Event<> OnRelease;
    // The mouse only, while nothing is pressed.
    Event<> OnHoverOver;
    Event<> OnHoverOut;
    // The wheel was turned by so many notches while the mouse was on it; up is positive.
    Event<float> OnWheel;

    bool IsHeld() const { return m_finger >= 0; }
    // Acts as if the finger had slid off. A list calls this when it begins to move with the finger.
    void SlideOff()
    {
        if (IsHeld() && !std::exchange(m_slidOff, true)) OnUp();
    }
    // The finger that holds it, or held it last: in the screen's pixels, and as a point of the plane z = 0 seen by the
    // camera through which it was touched.
    Vector2 GetTouchPosition() const { return m_touchPosition; }
    Vector3 GetTouchPoint() const { return m_touchPoint; }

    // Whether it is also touched when an item below it in the tree is: a list moves with a finger on its cells.
    bool HearsChildren() const { return m_hearsChildren; }
    void SetHearsChildren(bool hears) { m_hearsChildren = hears; }

protected:
    // A list hides its cells before they show something else, which the finger mustn't click.
    void OnDisable() override { SlideOff(); }

private:
    friend class TouchInput;

    int m_finger = -1;
    bool m_slidOff = false;
    Vector2 m_touchPosition{0, 0};
    Vector3 m_touchPoint{0, 0, 0};
    bool m_hearsChildren = false;
    PUBLISH(ClickableItem, Component, m_hearsChildren)
};
