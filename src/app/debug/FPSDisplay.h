#pragma once

#include "platform/objects/Component.h"

// Shows the frames per second, in the text mesh of the same object.
class FPSDisplay : public Component {
protected:
    void OnUpdate() override;

private:
    float m_updateInterval = 0.5f; // seconds
    float m_time = 0;              // since the last update
    int m_frames = 0;              // since the last update
    PUBLISH(FPSDisplay, Component, m_updateInterval)
};
