#pragma once

#include "platform/objects/Component.h"

#include <vector>

class Camera;

// On narrow screens, zooms cameras out until they show the whole width that the game is designed for. They show more
// above and below then.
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
