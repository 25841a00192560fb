#pragma once

#include "platform/objects/Component.h"

// Moves its object to the world's origin when the object is switched off. Its z stays.
class ZeroPosition : public Component {
protected:
    void OnDisable() override;

private:
    PUBLISH(ZeroPosition, Component)
};
