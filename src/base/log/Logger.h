#pragma once
#include <cstdint>
#include <exception>
#include <string>
#include <string_view>

#include "base/log/ActionNative.h"

namespace base {

/// The kind of a message, and as a sum the mask of a filter. A message carries exactly one kind.
enum class LogType : std::uint8_t { None = 0, Info = 1, Warning = 4, Error = 8, Assert = 16, All = 29 };

constexpr bool HasFlag(LogType value, LogType flag) {
    return (static_cast<int>(value) & static_cast<int>(flag)) == static_cast<int>(flag);
}
constexpr LogType AddFlag(LogType value, LogType flag) {
    return static_cast<LogType>(static_cast<int>(value) | static_cast<int>(flag));
}
constexpr LogType RemoveFlag(LogType value, LogType flag) {
    return static_cast<LogType>(static_cast<int>(value) & ~static_cast<int>(flag));
}
constexpr bool IsNone(LogType value) { return value == LogType::None; }
/// The name of a single kind; a number for anything else.
std::string NameOf(LogType type);

/// The kind of message that a line of the engine log is. An exception counts as an error.
enum class LogLevel;
LogType ToZK(LogLevel level);

/// What a line says: a text, or a failure.
struct LogMessage {
    LogMessage(std::string text) : Text(std::move(text)) {}
    LogMessage(std::string_view text) : Text(text) {}
    LogMessage(const char* text) : Text(text ? text : "null") {}
    LogMessage(std::exception_ptr error);

    bool operator==(const LogMessage&) const = default;

    std::string Text;
    std::exception_ptr Error;
};

/// How the framework reports. Any thread may log; the handlers run on it before the call returns, and a handler's
/// failure reaches the code that logged. From the start one handler passes everything on to the engine log.
class Logger {
public:
    static constexpr std::string_view DefaultLayer = "";

    using LogEvent = ActionNative<LogType, std::string_view, const LogMessage&>;
    static LogEvent& EventLog();

    /// `layer` names the part that reports.
    static void Log(std::string_view layer, const LogMessage& message, LogType type = LogType::Info);
    static void Log(const LogMessage& message, LogType type = LogType::Info) { Log(DefaultLayer, message, type); }
    static void LogWarning(std::string_view layer, const LogMessage& message) { Log(layer, message, LogType::Warning); }
    static void LogWarning(const LogMessage& message) { Log(message, LogType::Warning); }
    static void LogError(std::string_view layer, const LogMessage& message) { Log(layer, message, LogType::Error); }
    static void LogError(const LogMessage& message) { Log(message, LogType::Error); }
    static void LogAssert(std::string_view layer, const LogMessage& message) { Log(layer, message, LogType::Assert); }
    static void LogAssert(const LogMessage& message) { Log(message, LogType::Assert); }

    /// The first handler, which hands everything to `LoggerOutputEngine`: an assertion as an error, and what has no
    /// kind at the lowest level.
    static void LogToStructuredSink(LogType type, std::string_view layer, const LogMessage& message);
};

}   // namespace base
