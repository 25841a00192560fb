#pragma once

#include "platform/objects/Transform.h"

class PlayerHand;

// The place of one tile in a hand.
class HandSlot : public Component {
public:
    // Puts a new slot there at once. An existing one glides there, together with its tile.
    void SetUp(PlayerHand& fromHand, int index, Vector3 place, float scale);

    int GetIndex() const { return m_index; }
    PlayerHand& GetPlayerHand() const { return *m_playerHand; }
    Transform& GetLocationNode() const { return *m_locationNode; }

private:
    Ref<PlayerHand> m_playerHand;
    int m_index = 0;
    Vector3 m_place{0}; // where it stands, or glides to
    float m_scale = 0;
    Ref<Transform> m_locationNode; // what lies in the slot is its child
    PUBLISH(HandSlot, Component, m_locationNode)
};
