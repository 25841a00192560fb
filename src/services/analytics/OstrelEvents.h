#pragma once

#include <string>
#include <utility>
#include <vector>

// The backend's log of events.
class OstrelEvents {
public:
    // Kept until the backend has it.
    static void LogCustomEvent(const std::string& eventName,
                               const std::vector<std::pair<std::string, std::string>>& values);
};
