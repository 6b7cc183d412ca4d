#pragma once
#include <atomic>

#include "base/Clock.h"
#include "base/log/EngineLog.h"
#include "base/log/LogSinks.h"
#include "base/tasks/Frames.h"
#include "engine/Fwd.h"

namespace engine {

/// Hands a line of the engine log to a sink of the framework: `EngineLog::Listen([&](const auto& l) { Log(file, l);
/// })`. The other way, `LoggerOutputEngine::Log`, is wired from the start.
void Log(ILogger& logger, const EngineLog::Line& line);

/// An output of the engine log that says when a line was written: "[14:05:09 0.016700 1234] Loaded". Exceptions pass as
/// they are. Any thread may log; the frame's number reads -1 away from the main thread.
///
///     EngineLog::SetOutput([handler](const EngineLog::Line& line) { handler->Log(line); });
class DebugLogHandler final : public virtual Object {
public:
    DebugLogHandler(EngineLog::Sink defaultLogHandler, const Frames& frames, const Clock& clock);

    bool ShowTimestamp = false;   // the time of day in UTC
    bool ShowDeltaTime = false;   // seconds since the last message with a prefix
    bool ShowFrameCount = false;

    void Log(const EngineLog::Line& line);
    void LogFormat(const EngineLog::Line& line);      // with the prefix
    void LogException(const EngineLog::Line& line);   // as it is
    std::string FormatMessage(std::string_view message);

private:
    EngineLog::Sink _defaultLogHandler;
    const Frames& _frames;
    const Clock& _clock;
    std::atomic<std::int64_t> _lastLogTime;   // ticks
};

}   // namespace engine
