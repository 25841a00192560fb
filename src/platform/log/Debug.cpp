/*
 * Passes messages on to the process log, unless the build counts as production. Each `Debug`
 * message goes through the local `Write`, which asks `ShowLogs` every time, so `SetProduction`
 * takes effect from the next message. `DebugLog` stands in front with a switch of its own: its
 * information and warnings must pass both.
 */
#include "platform/log/Debug.h"

#include "platform/log/Log.h"
#include "platform/text/Text.h"

#include <atomic>

namespace {

#ifdef TARNWICK_PRODUCTION
std::atomic<bool> s_production = true;
#else
std::atomic<bool> s_production = false;
#endif
std::atomic<bool> s_debugLogsEnabled = true; // for `DebugLog`, whose errors are written in any case

void Write(LogLevel level, std::string_view message)
{
    if (Debug::ShowLogs()) Log::Write(level, message);
}

} // namespace

void Debug::Log(std::string_view message, const SceneObject*) { Write(LogLevel::Information, message); }
void Debug::LogWarning(std::string_view message, const SceneObject*) { Write(LogLevel::Warning, message); }
void Debug::LogError(std::string_view message, const SceneObject*) { Write(LogLevel::Error, message); }
void Debug::LogException(const std::exception& exception, const SceneObject*)
{
    Write(LogLevel::Error, exception.what());
}

void Debug::LogFormat(std::string_view format, std::initializer_list<std::string_view> arguments)
{
    Log(FillText(format, arguments));
}

// Relaxed order is enough, as the flag guards no other data.
bool Debug::ShowLogs() { return !s_production.load(std::memory_order_relaxed); }
void Debug::SetProduction(bool production) { s_production = production; }

void DebugLog::SetLogging(bool enabled) { s_debugLogsEnabled = enabled; }

void DebugLog::Log(std::string_view message, const SceneObject* context)
{
    if (s_debugLogsEnabled) Debug::Log(message, context);
}

void DebugLog::LogWarning(std::string_view message, const SceneObject* context)
{
    if (s_debugLogsEnabled) Debug::LogWarning(message, context);
}

// Skips the switch, but a production build still drops the error in `Debug`.
void DebugLog::LogError(std::string_view message, const SceneObject* context) { Debug::LogError(message, context); }
