/*
 * Turns each message into a line with a prefix for its level, then keeps or prints it under a
 * lock. The state is one `Sink`, shared by all threads and all `Capture` objects. Captures that
 * overlap therefore see the same lines.
 */
#include "platform/log/Log.h"

#include <algorithm>
#include <cstdio>
#include <mutex>

namespace Log {

namespace {

struct Sink {
    std::mutex lock;
    std::vector<std::string> captured; // lines
    int captures = 0;                  // objects of the class `Capture`: while there are any, nothing is printed
    LogLevel lowestPrintedLevel = LogLevel::Information;
};

Sink& TheSink()
{
    static Sink sink;
    return sink;
}

} // namespace

void Write(LogLevel level, std::string_view text)
{
    // Indexed by the number of the level, so the order must match `LogLevel`.
    static constexpr const char* Names[] = {"", "warning: ", "error: "};
    std::string line = Names[static_cast<int>(level)];
    line += text;

    Sink& sink = TheSink();
    std::lock_guard guard(sink.lock);
    // The lowest level limits printing only; a capture keeps lines of every level.
    if (sink.captures > 0)
        sink.captured.push_back(std::move(line));
    else if (level >= sink.lowestPrintedLevel)
        std::fprintf(stderr, "%s\n", line.c_str());
}

void SetLowestPrintedLevel(LogLevel level)
{
    Sink& sink = TheSink();
    std::lock_guard guard(sink.lock);
    sink.lowestPrintedLevel = level;
}

Capture::Capture()
{
    Sink& sink = TheSink();
    std::lock_guard guard(sink.lock);
    // Only the first of overlapping captures clears the lines, so one created inside another also
    // returns what was written before it.
    if (sink.captures++ == 0) sink.captured.clear();
}

Capture::~Capture()
{
    Sink& sink = TheSink();
    std::lock_guard guard(sink.lock);
    --sink.captures;
}

std::vector<std::string> Capture::Lines() const
{
    Sink& sink = TheSink();
    std::lock_guard guard(sink.lock);
    return sink.captured;
}

bool Capture::Contains(std::string_view text) const { return Count(text) > 0; }

// Counts lines, not occurrences: "a a" counts once for "a". The prefix is searched too.
int Capture::Count(std::string_view text) const
{
    const auto lines = Lines();
    return static_cast<int>(
        std::ranges::count_if(lines, [&](const std::string& line) { return line.find(text) != std::string::npos; }));
}

} // namespace Log
