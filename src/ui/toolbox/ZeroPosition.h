#pragma once

#include "platform/objects/Component.h"

// Moves its object to the middle of the world, z aside, when it is switched off.
class ZeroPosition : public Component {
protected:
    void OnDisable() override;

private:
    PUBLISH(ZeroPosition, Component)
};
