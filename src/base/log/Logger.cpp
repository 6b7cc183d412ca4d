/*
 * Whatever is logged through the static methods goes to one event for the whole program, whose
 * first handler adapts the kind and passes the message to the engine log. The conversions of kinds
 * and names stand beside that path and take no part in it.
 */
#include "base/log/Logger.h"

#include <stdexcept>

#include "base/log/EngineLog.h"
#include "base/log/LoggerOutputEngine.h"

namespace base {

LogType ToZK(LogLevel level) {
    switch (level) {
        case LogLevel::Log:
            return LogType::Info;
        case LogLevel::Warning:
            return LogType::Warning;
        case LogLevel::Assert:
            return LogType::Assert;
        case LogLevel::Error:
        case LogLevel::Exception:
            return LogType::Error;
    }
    throw std::invalid_argument("Type " + std::to_string(static_cast<int>(level)) + " is not implemented!");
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
    // A sum of kinds ends here: Info with Warning gives "5".
    return std::to_string(static_cast<int>(type));
}

// `Text` is declared before `Error` and so is set first; in the other order the text would be read
// from a pointer already moved away.
LogMessage::LogMessage(std::exception_ptr error) : Text(MessageOf(error)), Error(std::move(error)) {}

Logger::LogEvent& Logger::EventLog() {
    // The language runs this once even if several threads come first together, and the handler is
    // subscribed before anyone gets the event.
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
    // Both changes must come before the call: `LoggerOutputEngine` would turn an assertion into a
    // warning and throw on None.
    if (type == LogType::Assert) type = LogType::Error;
    if (type == LogType::None) type = LogType::Info;
    if (message.Error) LoggerOutputEngine::Log(type, layer, "Exception occurred. " + message.Text);
    else LoggerOutputEngine::Log(type, layer, message);
}

}   // namespace base
