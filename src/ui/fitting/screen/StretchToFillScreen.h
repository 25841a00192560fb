#pragma once

#include "platform/json/Record.h"
#include "platform/objects/Math.h"
#include "ui/fitting/screen/ScreenFitter.h"

class Camera;
class SlicedSprite;

// Stretches a sliced sprite to the edges of the screen and a little beyond.
class StretchToFillScreen : public ScreenFitter {
public:
    enum class Side { Width = 0, Height = 1, Both = 2 };

protected:
    void Fit() override;

private:
    Ref<SlicedSprite> m_slicedSprite; // if not set, the one on this object
    Ref<Camera> m_camera;             // if not set, the one that draws this object's layer
    Vector2 m_extraBorder{4, 4};
    Side m_side = Side::Both;
    PUBLISH(StretchToFillScreen, ScreenFitter, m_slicedSprite, m_camera, m_extraBorder, m_side)
};
ENUMERATORS(StretchToFillScreen::Side, Width, Height, Both)
