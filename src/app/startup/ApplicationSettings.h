#pragma once

#include "platform/objects/Component.h"

// How the game behaves on the device, as the build authors it.
class ApplicationSettings : public Component {
protected:
    void OnStart() override;

private:
    bool m_runInBackground = true;
    bool m_displayTimeOutNeverSleep = true;
    PUBLISH(ApplicationSettings, Component, m_runInBackground, m_displayTimeOutNeverSleep)
};
