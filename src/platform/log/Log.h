#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

enum class LogLevel { Information = 0, Warning = 1, Error = 2 };

// The log of the process, on its standard error output. May be called from any thread; game code writes through
// `Debug`.
namespace Log {

void Write(LogLevel level, std::string_view text);

void SetLowestPrintedLevel(LogLevel level);

// For tests: while a Capture exists, the lines of all threads are kept in it instead of being printed.
class Capture {
public:
    Capture();
    ~Capture();
    Capture(const Capture&) = delete;
    Capture& operator=(const Capture&) = delete;

    std::vector<std::string> Lines() const;
    bool Contains(std::string_view text) const;
    int Count(std::string_view text) const;
};

} // namespace Log
