#pragma once

#include "ui/fitting/screen/ScreenFitter.h"

class BoxCollider;
class Camera;

// Lets a touch area cover the whole screen.
class ScaleColliderToCamera : public ScreenFitter {
protected:
    void Fit() override;

private:
    Ref<BoxCollider> m_collider;
    Ref<Camera> m_camera; // the main one if none is set
    PUBLISH(ScaleColliderToCamera, ScreenFitter, m_collider, m_camera)
};
