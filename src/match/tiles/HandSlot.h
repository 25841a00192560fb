#pragma once

#include "platform/objects/Transform.h"

class PlayerHand;

// A slot for one tile of a hand.
class HandSlot : public Component {
public:
    // A new slot is at its position at once. Later calls let the slot glide to the new one, together with its tile.
    void SetUp(PlayerHand& fromHand, int index, Vector3 position, float scale);

    int GetIndex() const { return m_index; }
    PlayerHand& GetPlayerHand() const { return *m_playerHand; }
    Transform& GetLocationNode() const { return *m_locationNode; }

private:
    Ref<PlayerHand> m_playerHand;
    int m_index = 0;
    Vector3 m_position{0}; // to which the slot may still glide
    float m_scale = 0;
    Ref<Transform> m_locationNode; // what lies in the slot is its child
    PUBLISH(HandSlot, Component, m_locationNode)
};
