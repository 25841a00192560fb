#pragma once

#include "ui/fitting/screen/ScreenFitter.h"

class BoxCollider;
class Camera;

// Makes a touch area as large as the screen, or even larger while the camera is zoomed out.
class ScaleColliderToCamera : public ScreenFitter {
protected:
    void Fit() override;

private:
    Ref<BoxCollider> m_collider;
    Ref<Camera> m_camera; // if not set, the main camera
    PUBLISH(ScaleColliderToCamera, ScreenFitter, m_collider, m_camera)
};
