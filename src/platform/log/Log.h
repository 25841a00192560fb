#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

enum class LogLevel { Information = 0, Warning = 1, Error = 2 };

// The process's log. Takes lines from any thread; game code writes through `Debug`.
namespace Log {

void Write(LogLevel level, std::string_view text);
// Lines below that level aren't printed.
void PrintFrom(LogLevel level);

// Keeps the lines written while it lives, from all threads, instead of printing them. For tests.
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
