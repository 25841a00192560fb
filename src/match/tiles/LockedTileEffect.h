#pragma once

#include "platform/objects/Component.h"

// The lock that lies over a tile. It falls shut when it is first shown.
class LockedTileEffect : public Component {
public:
    // After the delay the lock opens and goes. It shakes the tile unless others move that by now.
    void AnimateOut(bool applyTileRotation, float delay);

protected:
    void OnStart() override;

private:
    Sequence Open(float delay);

    bool m_applyRotation = true;
    PUBLISH(LockedTileEffect, Component)
};
