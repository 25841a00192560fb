#pragma once

#include "platform/log/Debug.h"

#include <chrono>
#include <string>

// Measures the time since its creation. `Log` logs that time.
class Stopwatch {
public:
    void Log(const std::string& text = "Time taken: ") const
    {
        const std::chrono::duration<double, std::milli> elapsed = std::chrono::steady_clock::now() - m_start;
        Debug::Log(text + std::to_string(elapsed.count()) + " ms");
    }

private:
    std::chrono::steady_clock::time_point m_start = std::chrono::steady_clock::now();
};
