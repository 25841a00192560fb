#pragma once

#include "platform/objects/Component.h"

#include <array>

class TextMesh;

// Shows the frames per second, and the average of the last ten measurements. Until there are ten, those that are
// missing count as 0.
class FrameRateCounter : public Component {
protected:
    void OnUpdate() override;

private:
    float updateInterval = 0.5f; // seconds
    Ref<TextMesh> m_fpsLabel;
    Ref<TextMesh> m_approx; // shows the average

    std::array<float, 10> m_lastFPS{};
    size_t qty = 0;   // the index of the latest measurement in m_lastFPS
    int m_frames = 0; // since the last measurement
    float m_time = 0; // since the last measurement
    PUBLISH(FrameRateCounter, Component, updateInterval, m_fpsLabel, m_approx)
};
