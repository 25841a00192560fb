#pragma once

#include <exception>
#include <initializer_list>
#include <string_view>

class SceneObject;

// The game's log. Silent in production builds, at every level; may be called from any thread.
class Debug {
public:
    static void Log(std::string_view message, const SceneObject* context = nullptr);
    static void LogWarning(std::string_view message, const SceneObject* context = nullptr);
    static void LogError(std::string_view message, const SceneObject* context = nullptr);
    static void LogException(const std::exception& exception, const SceneObject* context = nullptr);
    // Fills {0}, {1}, … of the format.
    static void LogFormat(std::string_view format, std::initializer_list<std::string_view> arguments);

    // The one place that knows whether this is a production build.
    static bool ShowLogs();
    static void SetProduction(bool production);
};

// A log for chatty components. It can be switched off by itself, except for errors, which always go to `Debug`.
class DebugLog {
public:
    static void SetLogging(bool enabled);
    static void Log(std::string_view message, const SceneObject* context = nullptr);
    static void LogWarning(std::string_view message, const SceneObject* context = nullptr);
    static void LogError(std::string_view message, const SceneObject* context = nullptr);
};
