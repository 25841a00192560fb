#pragma once

#include "platform/objects/Singleton.h"

// Not built yet: asks regularly who of the friends is there, and whether somebody challenges the player.
class ObserverHandler : public Singleton<ObserverHandler> {
public:
    void StopAllUpdating() { m_isUpdating = false; }
    void StartCheckOnlineStatus() { m_isUpdating = true; }
    bool IsUpdating() const { return m_isUpdating; }

private:
    bool m_isUpdating = true;
    PUBLISH(ObserverHandler, Singleton<ObserverHandler>)
};
