#pragma once

#include "platform/objects/Transform.h"

// Makes its object a fifth wider and higher.
class CameraScale : public Component {
protected:
    void OnStart() override { GetTransform().SetLocalScale({1.2f, 1.2f, 1}); }

private:
    PUBLISH(CameraScale, Component)
};
