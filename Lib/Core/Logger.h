// Writes to the log: `static constexpr Logger log = Log::GetLoggerForClass<ScorePanel>();`, then `log.Info("Score: ",
// score)`. Any thread may do so.
#pragma once
#include "Platform/Base/Console.h"
#include "Platform/Base/Text.h"
#include <span>

namespace qd {

class Logger;
class SceneObject;

// Receives the finished lines, one at a time.
class ILogTarget;

// One value of a log line, which isn't converted to text yet.
struct LogPart {
    template <class T> static LogPart Of(const T& value) {
        if constexpr (std::derived_from<T, std::exception>) return {nullptr, nullptr, &value};
        else
            return {&value,
                [](std::string& text, const void* held) {
                    const T& value = *static_cast<const T*>(held);
                    if constexpr (requires { value.Header(); }) {
                        if (!value.Header()) {
                            text += "null";
                            return;
                        }
                    } else if constexpr (requires { value.Hold(); }) {
                        if (!value.Hold().Header()) {
                            text += "null";
                            return;
                        }
                    } else if constexpr (std::is_pointer_v<T>) {
                        if (!value) {
                            text += "null";
                            return;
                        }
                    }
                    if constexpr (HasText<T>) AppendText(text, value);
                    else text += TypeName<T>();
                },
                nullptr};
    }
    const void* Value;
    void (*Append)(std::string& text, const void* value);
    const std::exception* Exception;
};

class Log {
public:
    enum LogLevels { TRACE, INFO, DEBUG, WARN, ERROR, FATAL, LOG_LEVEL_MAX };
    // the memory that is reserved for a line, which may be longer
    static constexpr size_t MAX_CHARACTERS_LOG_LINE = 256;
    static constexpr std::string_view GameError = "GAME.Error";
    static constexpr std::string_view KeyUncaughtError = "CRITICAL.UncaughtError";

    template <class T> static constexpr Logger GetLoggerForClass();
    static constexpr Logger GetNullLogger();

    static void AddTarget(Ref<ILogTarget> target);
    // Adds a target, and disposes all others of its type.
    template <class T> static void AddUniqueTarget(const Ref<T>& target) {
        ReplaceTargets(target, [](ILogTarget* other) { return dynamic_cast<T*>(other) != nullptr; });
    }
    static void RemoveTarget(const Ref<ILogTarget>& target);
    static void ClearAllTargets();
    static void SetTimestampIncluded(bool included);
    static bool HasTargets() { return sHasTargets.load(std::memory_order_relaxed); }

private:
    friend class Logger;
    static void ReplaceTargets(Ref<ILogTarget> target, bool (*isReplaced)(ILogTarget*));
    static void AddLogMessage(LogLevels level, std::string_view className, std::span<const LogPart> parts);
    static void LogRemote(std::string_view key, std::span<const LogPart> parts);
    static void RemoteGameError(
        std::string_view key, std::string_view text, std::string_view stack, const std::exception* error);
    inline static std::atomic<bool> sHasTargets = false;
};

class ILogTarget {
public:
    virtual ~ILogTarget() = default;
    virtual void LogMessage(Log::LogLevels level, std::string_view line) = 0;
    virtual void LogRemote(std::string_view key, std::string_view text) = 0;
    // Receives errors for the crash reporter. The log isn't locked meanwhile.
    virtual void RemoteGameError(
        std::string_view, std::string_view /*text*/, std::string_view /*stack*/, const std::exception*) {}
};

// Writes log lines that begin with the name of a class. The values are put together without spaces between them.
class Logger {
public:
    constexpr explicit Logger(std::string_view className) : mName(className) {}

    void Trace(const auto& message, const auto&... rest) const { Write(Log::TRACE, message, rest...); }
    void Info(const auto& message, const auto&... rest) const { Write(Log::INFO, message, rest...); }
    void Debug(const auto& message, const auto&... rest) const { Write(Log::DEBUG, message, rest...); }
    void Warn(const auto& message, const auto&... rest) const { Write(Log::WARN, message, rest...); }
    void Error(const auto& message, const auto&... rest) const { Write(Log::ERROR, message, rest...); }
    void Fatal(const auto& message, const auto&... rest) const { Write(Log::FATAL, message, rest...); }

    // Sends a report to the developers, and writes no line. `key` tells how bad the problem is and where it occurred,
    // for example "ERROR.ScorePanel.SetTotal".
    void Remote(std::string_view key, const auto& message, const auto&... rest) const {
        if (Log::HasTargets() && !mName.empty())
            Log::LogRemote(key, std::array{LogPart::Of(message), LogPart::Of(rest)...});
    }
    void RemoteGameError(std::string_view key, std::string_view text, std::string_view stack = {},
        const std::exception* error = nullptr) const;

    // Reports an error if `object` is null, or if the engine has destroyed it.
    template <class T> void ErrorIfNull(
        const T& object, std::string_view parameterName, const SceneObject* container = nullptr) const {
        if (!object) ReportNull(Report::LINE, IsDestroyed(object), parameterName, container);
    }
    template <class T> void RemoteIfNull(
        const T& object, std::string_view parameterName, const SceneObject* container = nullptr) const {
        if (!object) ReportNull(Report::REMOTE, IsDestroyed(object), parameterName, container);
    }
    constexpr std::string_view ClassName() const { return mName; }

    Log::LogLevels Level = Log::TRACE;  // lower levels aren't written; reports are always sent
private:
    enum class Report { LINE, REMOTE };
    template <class T> static bool IsDestroyed(const T& object) {
        if constexpr (requires { object.Header(); }) return object.Header() != nullptr;
        else return false;
    }
    void Write(Log::LogLevels level, const auto&... parts) const {
        if (Log::HasTargets() && level >= Level && !mName.empty())
            Log::AddLogMessage(level, mName, std::array{LogPart::Of(parts)...});
    }
    void ReportNull(
        Report report, bool isDestroyed, std::string_view parameterName, const SceneObject* container) const;
    std::string_view mName;
};

template <class T> constexpr Logger Log::GetLoggerForClass() {
    constexpr std::string_view name = TypeName<T>(), plain = name.substr(0, name.find('<'));
    return Logger(name.substr(plain.rfind(':') + 1));
}
constexpr Logger Log::GetNullLogger() { return Logger({}); }

// Assertions. A failed assertion doesn't stop the program. Only the first three in a run are reported.
namespace DebugUtils {
extern std::atomic<int> NumRemotelyLoggedAsserts;
void Report(std::string_view opening, std::span<const LogPart> parts);

void Assert(bool expression, const auto& message, const auto&... rest) {
    if (!expression) Report("Assertion failed: ", std::array{LogPart::Of(message), LogPart::Of(rest)...});
}
void AssertNotNull(const auto& object, std::string_view name) {
    if (!object) Report("Assertion failed: Variable is null ", std::array{LogPart::Of(name)});
}
void Break(const auto& message, const auto&... rest) {
    Report("DebugBreak: ", std::array{LogPart::Of(message), LogPart::Of(rest)...});
}
}  // namespace DebugUtils

namespace ExceptionUtil {
// the place where the exception was thrown, or "null" if the exception has no call stack
std::string GetTopLineForLog(const std::exception& error);
}  // namespace ExceptionUtil

}  // namespace qd
