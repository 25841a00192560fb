#pragma once

#include "platform/objects/Component.h"

// Sets whether the game runs on in the background, and whether it keeps the screen on.
class ApplicationSettings : public Component {
protected:
    void OnStart() override;

private:
    bool m_runInBackground = true;
    bool m_displayTimeOutNeverSleep = true;
    PUBLISH(ApplicationSettings, Component, m_runInBackground, m_displayTimeOutNeverSleep)
};
