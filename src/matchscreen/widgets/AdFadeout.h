#pragma once

#include "platform/objects/Singleton.h"

// Not built yet: covers the screen around an advertisement.
class AdFadeout : public Singleton<AdFadeout> {
public:
    void ShowFadeout() { m_adRunning = true; }
    void EndFadeout() { m_adRunning = false; }
    bool IsAdRunning() const { return m_adRunning; }

protected:
    void OnStart() override;

private:
    bool m_adRunning = false;
    PUBLISH(AdFadeout, Singleton<AdFadeout>)
};
