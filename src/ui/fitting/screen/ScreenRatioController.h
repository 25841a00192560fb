#pragma once

#include "platform/objects/Component.h"

#include <vector>

class Camera;

// Lets cameras show the whole width of the design on screens that are narrower than it, with more above and below.
//
//     {"type": "ScreenRatioController", "m_cameras": ["main", "popups"]}
class ScreenRatioController : public Component {
protected:
    void OnWake() override;

private:
    void Fit();
    float FittingZoom(const Camera& camera, float authoredZoom) const;

    std::vector<Ref<Camera>> m_cameras;
    std::vector<float> m_authoredZooms;
    PUBLISH(ScreenRatioController, Component, m_cameras)
};
