/*
 * Puts the layer in brackets before the text, so that "lost" from layer "net" reads "[net] lost",
 * and writes it to the engine log at the level chosen by its kind.
 */
#include "base/log/LoggerOutputEngine.h"

#include <fmt/format.h>

#include <stdexcept>

#include "base/log/EngineLog.h"

namespace base {

void LoggerOutputEngine::Log(LogType type, std::string_view layer, const LogMessage& message) {
    const std::string text = layer.empty() ? message.Text : fmt::format("[{}] {}", layer, message.Text);
    switch (type) {
        case LogType::Info:
            return EngineLog::Info(text);
        case LogType::Warning:
        case LogType::Assert:
            return EngineLog::Warning(text);
        case LogType::Error:
            return EngineLog::Error(text);
        // A sum such as 5 matches no case and reaches the throw too.
        case LogType::None:
        case LogType::All:
            break;
    }
    throw std::invalid_argument(
        fmt::format("LoggerOutputEngine. Unknown LogType {} for message: {}", NameOf(type), text));
}

}   // namespace base
