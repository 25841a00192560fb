#pragma once

#include "ui/fitting/screen/ScreenFitter.h"

class Camera;

// For decoration at the edges: hides its object on screens that show no more than the target size.
class EdgesForBackground : public ScreenFitter {
protected:
    void Fit() override;

private:
    Ref<Camera> m_camera;
    bool isSidePadding = false; // at the sides, not above and below
    int m_targetWidth = 900;
    int m_targetHeight = 1600;
    PUBLISH(EdgesForBackground, ScreenFitter, m_camera, isSidePadding, m_targetWidth, m_targetHeight)
};
