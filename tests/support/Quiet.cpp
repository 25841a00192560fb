#include "platform/log/Log.h"

#include <cstdlib>

// Tests print only warnings and errors, so that a failure isn't lost between lines about requests. LOG=1 prints all.
[[maybe_unused]] static const bool s_isQuiet = [] {
    if (!std::getenv("LOG")) Log::SetLowestPrintedLevel(LogLevel::Warning);
    return true;
}();
