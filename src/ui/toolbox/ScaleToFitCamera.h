#pragma once

#include "ui/fitting/screen/ScreenFitter.h"

class Camera;

// Stretches a sprite or quad of one unit over all that a camera shows.
class ScaleToFitCamera : public ScreenFitter {
protected:
    void OnWake() override { Fit(); }
    void Fit() override;

private:
    Ref<Camera> m_camera; // the one that draws its layer if none is set
    PUBLISH(ScaleToFitCamera, ScreenFitter, m_camera)
};
