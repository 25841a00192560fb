#pragma once

#include "platform/objects/Component.h"
#include "platform/objects/Event.h"
#include "platform/objects/Math.h"

#include <utility>

// Something that can be touched: a button, a tile, the background of a list. It needs a `BoxCollider` on the same
// object, within which touches count, and a camera with an `InputCamera` that shows the object. Of several items, the
// nearest gets the touch. A collider without an item lets touches through.
//
//     m_playButton->OnClick.Add(this, &MainView::Play);
//     cell->OnClick.Add(this, [this, index] { Select(index); });
class ClickableItem : public Component {
public:
    // A finger went down on the item.
    Event<> OnDown;
    // The touch can't become a click any more: the finger slid off the item, or the item was disabled. Isn't raised
    // when the finger is lifted; see `OnRelease`.
    Event<> OnUp;
    // The finger was lifted without having slid off.
    Event<> OnClick;
    // The finger that had gone down on the item was lifted, on the item or elsewhere. Raised after `OnClick`, and even
    // if the item was disabled meanwhile.
    Event<> OnRelease;
    // The mouse came over the item, or left it, without a pressed button.
    Event<> OnHoverOver;
    Event<> OnHoverOut;
    // The mouse wheel was turned over the item, by that many notches; up is positive.
    Event<float> OnWheel;

    bool IsHeld() const { return m_finger >= 0; }
    // Cancels the click, as if the finger had slid off. A list calls this when it begins to move with the finger.
    void SlideOff()
    {
        if (IsHeld() && !std::exchange(m_slidOff, true)) OnUp();
    }
    // The position of the finger that holds the item, or that held it last, in pixels of the screen.
    Vector2 GetTouchPosition() const { return m_touchPosition; }
    // The same position as a point of the world, in the plane z = 0.
    Vector3 GetTouchPoint() const { return m_touchPoint; }

    // Whether the item also gets the touches of all items below it in the tree, as a list that moves with a finger on
    // one of its cells.
    bool HearsChildren() const { return m_hearsChildren; }
    void SetHearsChildren(bool hears) { m_hearsChildren = hears; }

protected:
    // Cancels the click: a list disables a cell before it fills the cell with something else, and the finger must not
    // click the new content.
    void OnDisable() override { SlideOff(); }

private:
    friend class TouchInput;

    int m_finger = -1;      // the id of the finger that holds the item; negative: none
    bool m_slidOff = false; // the touch can't become a click any more
    Vector2 m_touchPosition{0, 0};
    Vector3 m_touchPoint{0, 0, 0};
    bool m_hearsChildren = false;
    PUBLISH(ClickableItem, Component, m_hearsChildren)
};
