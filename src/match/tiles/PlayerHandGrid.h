#pragma once

#include "platform/objects/Component.h"

#include <vector>

class HandSlot;
class PlayerHand;

// Arranges the slots of a hand in a row. If the row would get too wide, its tiles get smaller.
class PlayerHandGrid : public Component {
public:
    void AddSlot();
    void RemoveSlotAtIndex(int index);
    // Moves all slots to where they belong in a row of `count` slots.
    void RefreshGridAlignment(int count, PlayerHand& hand);
    // Returns the parent of the tile in the slot.
    Transform& GetSlotTransform(int index) const;

private:
    float m_maxWidth = 700;
    float m_tileWidthAtScale = 100; // at a scale of 1
    float m_maxTileScale = 1.2f;
    float m_maxSpacing = 102;
    float m_alignment = -0.5f; // position of the first slot, in lengths of the row: -0.5 centres the row
    Ref<HandSlot> m_slotTemplate;
    std::vector<Ref<HandSlot>> m_createdSlotObjects; // left to right
    PUBLISH(PlayerHandGrid, Component, m_maxWidth, m_tileWidthAtScale, m_maxTileScale, m_maxSpacing, m_alignment,
            m_slotTemplate)
};
