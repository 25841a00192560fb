#pragma once

#include "ui/fitting/screen/ScreenFitter.h"

class Camera;

// Makes the sliced sprite of its object as wide as the visible area and, with `m_scaleHeight`, as high.
class ScaleToFitWidth : public ScreenFitter {
protected:
    void Fit() override;

private:
    Ref<Camera> m_camera; // if not set, the main camera
    bool m_scaleHeight = true;
    PUBLISH(ScaleToFitWidth, ScreenFitter, m_camera, m_scaleHeight)
};
