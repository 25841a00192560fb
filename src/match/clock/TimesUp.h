#pragma once

#include "platform/objects/Component.h"

// Tells the player that the time of the turn is over.
class TimesUp : public Component {
public:
    void ShowTimesUp();

private:
    Ref<SceneObject> m_timesUp; // the banner
    PUBLISH(TimesUp, Component, m_timesUp)
};
