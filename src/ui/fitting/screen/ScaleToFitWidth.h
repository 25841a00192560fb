#pragma once

#include "ui/fitting/screen/ScreenFitter.h"

class Camera;

// Makes the sliced sprite of its object as wide as the view.
class ScaleToFitWidth : public ScreenFitter {
protected:
    void Fit() override;

private:
    Ref<Camera> m_camera; // the main one if none is set
    bool m_scaleHeight = true;
    PUBLISH(ScaleToFitWidth, ScreenFitter, m_camera, m_scaleHeight)
};
