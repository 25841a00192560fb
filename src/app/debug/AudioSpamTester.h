#pragma once

#include "platform/objects/Component.h"

#include <string>

// Plays a sound over and over.
class AudioSpamTester : public Component {
protected:
    void OnUpdate() override;

private:
    std::string m_event; // the sound's name
    float m_timer = 0;   // seconds from one sound to the next; 0: no sound
    float m_t = 0;       // seconds since the last sound
    PUBLISH(AudioSpamTester, Component, m_event, m_timer)
};
