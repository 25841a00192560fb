#pragma once

#include "platform/drawing/Material.h"
#include "platform/objects/Component.h"

// A full-screen pass over the finished picture of the camera on the same object. Passes run in the order of the
// object's components, each over the result of the one before, while they are enabled.
class CameraPass : public Component {
public:
    // Returns the material of the pass, which gets the picture as its "_MainTex", or null to leave the picture as it
    // is. Called for every frame, also just to find out whether something has changed.
    virtual const Material* Prepare() = 0;

private:
    PUBLISH(CameraPass, Component)
};
