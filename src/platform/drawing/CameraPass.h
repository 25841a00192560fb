#pragma once

#include "platform/drawing/Material.h"
#include "platform/objects/Component.h"

// Changes the finished picture of the camera on the same object, for example blurs it. The enabled passes of an object
// run in the order of its components, each on the result of the pass before.
class CameraPass : public Component {
public:
    // Returns the material to paint with, whose shader reads the picture as "_MainTex", or null to leave the picture as
    // it is. Called more than once a frame: first to find out whether the screen has changed, then to paint.
    virtual const Material* Prepare() = 0;

private:
    PUBLISH(CameraPass, Component)
};
