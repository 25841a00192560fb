#pragma once

#include "platform/objects/Component.h"

namespace OstrelRTP {
class RtpLifeCycleHandler;
}

// Tells the player during a match that the connection is lost, unless it comes back within seconds.
class ConnectionLost : public Component {
public:
    void ShowConnectionLost();
    void HideConnectionLost();

protected:
    void OnStart() override;
    void OnUpdate() override;
    void OnDisable() override;

private:
    void OnProcessStateChanged(OstrelRTP::RtpLifeCycleHandler& lifeCycle);

    Ref<SceneObject> m_connectionLost;    // the message
    float m_timeBeforeShowDisconnect = 5; // seconds
    bool m_isVisible = false;             // stays true until the message has faded out
    double m_timeWhenDisconnected = 0;
    bool connectionLost = false; // set at once; the message follows after `m_timeBeforeShowDisconnect`
    PUBLISH(ConnectionLost, Component, m_connectionLost, m_timeBeforeShowDisconnect)
};
