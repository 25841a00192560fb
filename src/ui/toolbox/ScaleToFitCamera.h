#pragma once

#include "ui/fitting/screen/ScreenFitter.h"

class Camera;

// Scales a sprite or quad of one unit to all that a camera shows.
class ScaleToFitCamera : public ScreenFitter {
protected:
    void OnWake() override { Fit(); }
    void Fit() override;

private:
    Ref<Camera> m_camera; // if not set, the one that draws this object's layer
    PUBLISH(ScaleToFitCamera, ScreenFitter, m_camera)
};
