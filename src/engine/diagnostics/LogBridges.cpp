/*
 * Passes engine log lines on in two ways: to a framework logger, with message and stack joined
 * into one text, or to the stored sink with an optional prefix. The handler sends exceptions
 * through untouched and other levels through LogFormat, which builds a new line only if at least
 * one of the three flags is set.
 */
#include "engine/diagnostics/LogBridges.h"

#include <fmt/format.h>

namespace engine {

void Log(ILogger& logger, const EngineLog::Line& line) {
    logger.Log(ToZK(line.Level), Logger::DefaultLayer, line.Message + "\n" + line.Stack);
}

DebugLogHandler::DebugLogHandler(EngineLog::Sink defaultLogHandler, const Frames& frames, const Clock& clock)
    : _defaultLogHandler(std::move(defaultLogHandler)),
      _frames(frames),
      _clock(clock),
      _lastLogTime(clock.UtcNow().Ticks) {}

void DebugLogHandler::Log(const EngineLog::Line& line) {
    if (line.Level == LogLevel::Exception) LogException(line);
    else LogFormat(line);
}

void DebugLogHandler::LogFormat(const EngineLog::Line& line) {
    const bool isPlain = !(ShowTimestamp || ShowDeltaTime || ShowFrameCount);
    _defaultLogHandler(isPlain ? line : EngineLog::Line{line.Level, FormatMessage(line.Message), line.Stack});
}

void DebugLogHandler::LogException(const EngineLog::Line& line) { _defaultLogHandler(line); }

std::string DebugLogHandler::FormatMessage(std::string_view message) {
    std::string prefix;
    const auto add = [&prefix](const std::string& part) { prefix += prefix.empty() ? part : " " + part; };
    const DateTime now = _clock.UtcNow();
    if (ShowTimestamp) {
        const auto time = now.Split();
        add(fmt::format("{:02}:{:02}:{:02}", time.Hour, time.Minute, time.Second));
    }
    // The exchange stores this message's time and takes the previous one in a single step, so
    // threads that log at once don't share a predecessor. The first delta counts from
    // construction.
    if (ShowDeltaTime) add(fmt::format("{:.6f}", TimeSpan{now.Ticks - _lastLogTime.exchange(now.Ticks)}.Seconds()));
    if (ShowFrameCount) add(_frames.OnMainThread() ? std::to_string(_frames.FrameNumber()) : "-1");
    return fmt::format("[{}] {}", prefix, message);
}

}   // namespace engine
