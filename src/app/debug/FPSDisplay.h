#pragma once

#include "platform/objects/Component.h"

// Writes the frames a second into the text beside it.
class FPSDisplay : public Component {
protected:
    void OnUpdate() override;

private:
    float m_updateInterval = 0.5f;
    float m_time = 0;
    int m_frames = 0;
    PUBLISH(FPSDisplay, Component, m_updateInterval)
};
