#pragma once

#include "platform/objects/Component.h"

// Lets the game run at 60 frames per second, until a view asks for fewer.
class TargetFrameRate : public Component {
protected:
    void OnStart() override;

private:
    PUBLISH(TargetFrameRate, Component)
};
