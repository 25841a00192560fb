#pragma once

#include "platform/drawing/Material.h"
#include "platform/objects/Component.h"

// A full-screen pass over the finished picture of the camera on the same object. Passes run in the order of the
// object's components, each over the result of the one before, while they are enabled.
class CameraPass : public Component {
public:
    // Called for every picture, also to see whether it would change. The picture arrives in the material's "_MainTex";
    // null leaves it as it is and costs nothing.
    virtual const Material* Prepare() = 0;

private:
    PUBLISH(CameraPass, Component)
};
