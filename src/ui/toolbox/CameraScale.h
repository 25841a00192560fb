#pragma once

#include "platform/objects/Transform.h"

// Enlarges its object by a fifth.
class CameraScale : public Component {
protected:
    void OnStart() override { GetTransform().SetLocalScale(1.2f); }

private:
    PUBLISH(CameraScale, Component)
};
