#include "platform/log/Log.h"

#include <cstdlib>

// A failed test shows what went wrong, and not each request before it. LOG=1 prints all.
[[maybe_unused]] static const bool s_isQuiet = [] {
    if (!std::getenv("LOG")) Log::SetLowestPrintedLevel(LogLevel::Warning);
    return true;
}();
