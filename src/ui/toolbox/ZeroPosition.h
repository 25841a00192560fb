#pragma once

#include "platform/objects/Component.h"

// Moves its object to the middle of the world when it is switched off, but keeps its z.
class ZeroPosition : public Component {
protected:
    void OnDisable() override;

private:
    PUBLISH(ZeroPosition, Component)
};
