#pragma once

#include "platform/objects/Component.h"

#include <cstdint>
#include <optional>
#include <string>

// Starts the game anew for a player who comes back after a long time, or whom the backend no longer knows.
class ApplicationBackgroundChecker : public Component {
protected:
    void OnStart() override;
    void OnFocus(bool hasFocus) override;
    void OnUpdate() override;

private:
    void NoticeSleep();
    bool IsLong(int64_t absence) const; // milliseconds
    void Restart();

    int m_minutesInBackground = 30;
    std::string m_splashScene = "Splash";
    std::optional<int64_t> m_putInBackgorund; // milliseconds of the wall clock; none until the player first left
    std::optional<int64_t> m_start;           // what the wall clock showed when the game's began
    bool m_isForgotten = false;               // by the backend, since the last login
    PUBLISH(ApplicationBackgroundChecker, Component, m_minutesInBackground, m_splashScene)
};
