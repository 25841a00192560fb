#pragma once

#include <cstdint>
#include <string>
#include <utility>
#include <vector>

// The backend's log of events.
class OstrelEvents {
public:
    // Logs an event with any values. It is stored on this device until the backend has received it.
    static void LogCustomEvent(const std::string& eventName,
                               const std::vector<std::pair<std::string, std::string>>& values);
    // Logs what a player did on a screen.
    static void LogEvent(int32_t eventId, const std::string& screen, const std::string& element,
                         const std::string& value);
};
