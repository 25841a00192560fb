#pragma once

#include "platform/objects/Transform.h"

// Enlarges its object by a fifth, except for its depth.
class CameraScale : public Component {
protected:
    void OnStart() override { GetTransform().SetLocalScale({1.2f, 1.2f, 1}); }

private:
    PUBLISH(CameraScale, Component)
};
