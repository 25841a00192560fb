#pragma once

#include "platform/objects/Component.h"

#include <vector>

class HandSlot;
class PlayerHand;

// Lays the slots of a hand out in a row that fits its width.
class PlayerHandGrid : public Component {
public:
    void AddSlot();
    void RemoveSlotAtIndex(int index);
    void RefreshGridAlignment(int count, PlayerHand& hand);
    // What lies in the slot is its child.
    Transform& GetSlotTransform(int index) const;

private:
    float m_maxWidth = 700;
    float m_tileWidthAtScale = 100;
    float m_maxTileScale = 1.2f;
    float m_maxSpacing = 102;
    float m_alignment = -0.5f; // where the row sits: -0.5 puts its middle on the grid's place
    Ref<HandSlot> m_slotTemplate;
    std::vector<Ref<HandSlot>> m_createdSlotObjects; // left to right
    PUBLISH(PlayerHandGrid, Component, m_maxWidth, m_tileWidthAtScale, m_maxTileScale, m_maxSpacing, m_alignment,
            m_slotTemplate)
};
