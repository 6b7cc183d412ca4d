#pragma once
#include <exception>
#include <functional>
#include <string>
#include <string_view>

#include "base/log/ActionNative.h"

namespace base {

/// A line passes when its number is at most the filter's. Exceptions always pass, and the filter `Exception` lets
/// nothing else through.
enum class LogLevel { Error = 0, Assert = 1, Warning = 2, Log = 3, Exception = 4 };
std::string_view NameOf(LogLevel level) noexcept;

/// The one log of the program, for every thread. It is the only thing that code reaches without being given it, because
/// failures must be able to report from anywhere.
class EngineLog {
public:
    struct Line {
        LogLevel Level;
        std::string Message;
        std::string Stack;   // where it was written; empty below exception level
    };
    using Sink = std::function<void(const Line&)>;

    static void Info(std::string_view message) { Write(LogLevel::Log, message); }
    static void Warning(std::string_view message) { Write(LogLevel::Warning, message); }
    static void Error(std::string_view message) { Write(LogLevel::Error, message); }
    /// A failure that was dealt with: what it stopped is given up, and the game goes on.
    static void Error(const std::exception_ptr& error, std::string_view during);
    /// One that nobody dealt with. The game ends with it.
    static void Exception(const std::exception_ptr& error, std::string_view during = {});
    static void Write(LogLevel level, std::string_view message);

    static void SetFilter(LogLevel filter) noexcept;
    static LogLevel Filter() noexcept;

    /// Called on the thread that logs, before the log call returns. A line written inside a listener is passed on too.
    static ActionSubscription Listen(Sink listener);

    /// Replaces what prints the lines (`Print` by default); an empty one restores it.
    static void SetOutput(Sink output);
    /// To the terminal.
    static void Print(const Line& line);
};

/// The place where every failure arrives that nobody handled. Cancellations are dropped.
void MakeUnhandled(const std::exception_ptr& error, std::string_view during) noexcept;

/// The text of a stored exception.
std::string MessageOf(const std::exception_ptr& error);

}   // namespace base
