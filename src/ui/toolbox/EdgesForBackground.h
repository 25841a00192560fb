#pragma once

#include "ui/fitting/screen/ScreenFitter.h"

class Camera;

// Decoration beside the design, or above and below it: gone on screens that don't reach it.
class EdgesForBackground : public ScreenFitter {
protected:
    void Fit() override;

private:
    Ref<Camera> m_camera;
    bool isSidePadding = false;
    int m_targetWidth = 900;
    int m_targetHeight = 1600;
    PUBLISH(EdgesForBackground, ScreenFitter, m_camera, isSidePadding, m_targetWidth, m_targetHeight)
};
