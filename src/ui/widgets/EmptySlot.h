/*
 * Turns a plain click into an event that carries the slot's index.
 */
#pragma once

#include "platform/objects/Component.h"
#include "platform/objects/Event.h"

class ClickableItem;

// Tells which of several empty slots was tapped.
class EmptySlot : public Component {
public:
    Event<int> OnSlotClicked;
    void SetIndex(int index) { m_index = index; }

protected:
    void OnStart() override;

private:
    // Reads the index only now, so `SetIndex` also works after `OnStart`.
    void Click() { OnSlotClicked(m_index); }

    Ref<ClickableItem> m_uiItem;
    int m_index = 0;
    PUBLISH(EmptySlot, Component, m_uiItem, m_index)
};
