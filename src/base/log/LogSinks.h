#pragma once
#include <chrono>
#include <functional>
#include <memory>
#include <mutex>
#include <string>
#include <vector>

#include "base/Collections.h"
#include "base/log/Logger.h"

namespace base {

/// Where log lines end. A host that wants one subscribes it to `Logger::EventLog()`. None of them locks by itself
/// except `GroupingLogger` and `LoggerFile`.
class ILogger {
public:
    virtual ~ILogger() = default;
    virtual void Log(LogType type, std::string_view layer, const LogMessage& message) = 0;
};

class ILogFilter {
public:
    virtual ~ILogFilter() = default;
    virtual void EnableLayer(const std::string& layer, LogType types) = 0;
    /// True: the message is to be dropped.
    virtual bool IsTrapLog(const LogMessage& message, std::string_view layer, LogType type) const = 0;
};

/// One mask for all layers, and own masks for some, which hold instead of the general one.
class DefaultLogFilter : public ILogFilter {
public:
    /// Refuses a layer that has a mask already.
    void EnableLayer(const std::string& layer, LogType types) override { EnabledLayers.Add(layer, types); }
    bool IsTrapLog(const LogMessage& message, std::string_view layer, LogType type) const override;

    ZKDictionary<std::string, LogType> EnabledLayers;
    LogType EnabledLogTypes = LogType::All;
};

/// Passes what its filter lets through to its event, then to its children in their order.
class FilteredLogger : public ILogger {
public:
    explicit FilteredLogger(std::shared_ptr<ILogFilter> filter, std::vector<std::shared_ptr<ILogger>> loggers = {})
        : Filter(std::move(filter)), Loggers(std::move(loggers)) {}
    void Log(LogType type, std::string_view layer, const LogMessage& message) override;

    std::shared_ptr<ILogFilter> Filter;   // none: everything passes
    std::vector<std::shared_ptr<ILogger>> Loggers;
    Logger::LogEvent EventLog;
};

/// Counts a message that repeats within a few seconds instead of passing it on. The first comes through at once; the
/// first repeat after the window tells how many there were. Any thread may log.
class GroupingLogger : public ILogger {
public:
    using Clock = std::function<std::chrono::steady_clock::time_point()>;

    explicit GroupingLogger(float maxSeconds, Clock now = std::chrono::steady_clock::now)
        : _maxSeconds(maxSeconds), _now(std::move(now)) {}
    void Log(LogType type, std::string_view layer, const LogMessage& message) override;

    Logger::LogEvent EventLog;

private:
    struct MessageInfo {
        LogType Type;
        std::string Layer;
        LogMessage Message;
        std::uint32_t Count;   // repeats since the window opened
        std::chrono::steady_clock::time_point FirstTime;
    };
    float SecondsSince(std::chrono::steady_clock::time_point time, std::chrono::steady_clock::time_point now) const {
        return std::chrono::duration<float>(now - time).count();
    }

    float _maxSeconds;
    Clock _now;
    std::mutex _lock;
    std::vector<MessageInfo> _messages;
};

/// How a message reads in a text or a file: with the time in UTC, and an empty line behind it.
std::string TextOf(LogType type, std::string_view layer, std::string_view message, std::string_view stackTrace = {});

/// Keeps the messages as one text.
class MemoryLogger : public ILogger {
public:
    void Log(LogType type, std::string_view layer, const LogMessage& message) override;
    const std::string& CurrentLog() const noexcept { return _log; }
    void Clear() noexcept { _log.clear(); }

private:
    std::string _log;
};

/// Prints to the standard output, with the stack after lines of the types in `EnableStackTrace`.
class LoggerSystemConsole : public ILogger {
public:
    static constexpr LogType Problems = RemoveFlag(LogType::All, LogType::Info);

    explicit LoggerSystemConsole(LogType enableStackTrace = Problems) : EnableStackTrace(enableStackTrace) {}
    void Log(LogType type, std::string_view layer, const LogMessage& message) override;

    LogType EnableStackTrace;
};

}   // namespace base
