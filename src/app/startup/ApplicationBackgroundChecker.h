#pragma once

#include "platform/objects/Component.h"

#include <cstdint>
#include <optional>
#include <string>

// Restarts the game when the player comes back after a long time, or when the backend no longer knows the session.
class ApplicationBackgroundChecker : public Component {
protected:
    void OnStart() override;
    void OnFocus(bool hasFocus) override;
    void OnUpdate() override;

private:
    void DetectSleep();
    bool IsLong(int64_t absence) const; // in milliseconds
    void Restart();

    int m_minutesInBackground = 30; // the game restarts after a longer absence
    std::string m_splashScene = "Splash";
    std::optional<int64_t> m_putInBackgorund; // when the player last left the game, in milliseconds of the wall clock
    std::optional<int64_t> m_clockOffset;     // wall clock minus game clock, in milliseconds; grows during a sleep
    bool m_isSessionForgotten = false;        // by the backend
    PUBLISH(ApplicationBackgroundChecker, Component, m_minutesInBackground, m_splashScene)
};
