#pragma once

#include "platform/objects/Component.h"

// The game runs at 60 frames a second until a view asks for less.
class TargetFrameRate : public Component {
protected:
    void OnStart() override;

private:
    PUBLISH(TargetFrameRate, Component)
};
