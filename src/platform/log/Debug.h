#pragma once

#include <exception>
#include <initializer_list>
#include <string_view>

class SceneObject;

// The game's log. A production build writes nothing, not even errors. May be called from any thread. `context` is the
// object that a message is about; it isn't printed.
class Debug {
public:
    static void Log(std::string_view message, const SceneObject* context = nullptr);
    static void LogWarning(std::string_view message, const SceneObject* context = nullptr);
    static void LogError(std::string_view message, const SceneObject* context = nullptr);
    static void LogException(const std::exception& exception, const SceneObject* context = nullptr);
    // Puts the arguments in place of {0}, {1}, … in the format.
    static void LogFormat(std::string_view format, std::initializer_list<std::string_view> arguments);

    // False in a production build. All other code that depends on the kind of build asks this, too.
    static bool ShowLogs();
    static void SetProduction(bool production);
};

// The same log, for components that write a lot. It can be switched off, except for errors.
class DebugLog {
public:
    static void SetLogging(bool enabled);
    static void Log(std::string_view message, const SceneObject* context = nullptr);
    static void LogWarning(std::string_view message, const SceneObject* context = nullptr);
    static void LogError(std::string_view message, const SceneObject* context = nullptr);
};
