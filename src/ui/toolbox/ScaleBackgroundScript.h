#pragma once

#include "platform/objects/Math.h"
#include "ui/fitting/screen/ScreenFitter.h"

// Makes a background taller on narrow screens, which show more above and below it.
class ScaleBackgroundScript : public ScreenFitter {
protected:
    void OnStart() override;
    void Fit() override;

private:
    Vector3 m_authoredScale{1, 1, 1};
    PUBLISH(ScaleBackgroundScript, ScreenFitter)
};
