#pragma once

#include "platform/objects/Transform.h"

class PlayerHand;

// The place of one tile in a hand.
class HandSlot : public Component {
public:
    void SetUp(PlayerHand& fromHand, int index, float scale)
    {
        m_playerHand = fromHand;
        m_index = index;
        m_locationNode->SetLocalScale(scale);
    }

    int GetIndex() const { return m_index; }
    PlayerHand& GetPlayerHand() const { return *m_playerHand; }
    Transform& GetLocationNode() const { return *m_locationNode; }

private:
    Ref<PlayerHand> m_playerHand;
    int m_index = 0;
    Ref<Transform> m_locationNode; // what lies in the slot is its child
    PUBLISH(HandSlot, Component, m_locationNode)
};
