#include "base/log/Logger.h"

#include <stdexcept>

#include "base/log/EngineLog.h"

namespace base {
namespace {

LogLevel LevelOf(LogType type) {
    switch (type) {
        case LogType::None:
        case LogType::Info:
            return LogLevel::Log;
        case LogType::Warning:
            return LogLevel::Warning;
        case LogType::Error:
            return LogLevel::Error;
        case LogType::Assert:
            return LogLevel::Assert;
        case LogType::All:
            break;
    }
    throw std::invalid_argument("Logger: a message has one type, not " + NameOf(type) +
                                "; use Info, Warning, Error or Assert");
}

}   // namespace

LogType TypeOf(LogLevel level) {
    switch (level) {
        case LogLevel::Log:
            return LogType::Info;
        case LogLevel::Warning:
            return LogType::Warning;
        case LogLevel::Assert:
            return LogType::Assert;
        case LogLevel::Error:
        case LogLevel::Exception:
            break;
    }
    return LogType::Error;
}

std::string NameOf(LogType type) {
    switch (type) {
        case LogType::None:
            return "None";
        case LogType::Info:
            return "Info";
        case LogType::Warning:
            return "Warning";
        case LogType::Error:
            return "Error";
        case LogType::Assert:
            return "Assert";
        case LogType::All:
            return "All";
    }
    return std::to_string(static_cast<int>(type));
}

LogMessage::LogMessage(std::exception_ptr error) : Text(MessageOf(error)), Error(std::move(error)) {}

Logger::LogEvent& Logger::EventLog() {
    static auto* event = [] {   // never destroyed: others log while the program ends
        auto* made = new LogEvent();
        made->SubscribeForever(LogToStructuredSink);
        return made;
    }();
    return *event;
}

void Logger::Log(std::string_view layer, const LogMessage& message, LogType type) {
    EventLog().Invoke(type, layer, message);
}

void Logger::LogToStructuredSink(LogType type, std::string_view layer, const LogMessage& message) {
    std::string line;
    const LogLevel level = LevelOf(type);
    if (!layer.empty()) line.append("[").append(layer).append("] ");
    if (message.Error) line += "Exception occurred. ";
    EngineLog::Write(level, line + message.Text);
}

}   // namespace base
