#pragma once
#include "base/log/Logger.h"

namespace base {

/// Writes what the framework reports to the engine log.
class LoggerOutputEngine {
public:
    /// An assertion becomes a warning: whoever made it goes on. Refuses a type that is not one kind.
    static void Log(LogType type, std::string_view layer, const LogMessage& message);
};

}   // namespace base
