/*
 * Log lines are filtered, grouped, turned into text, and kept or printed here. The sinks share one
 * signature, so they can be chained: the filtering one calls its children directly, while the
 * grouping one passes on through its event alone. A free function builds the dated UTC text that
 * the memory sink appends; the console makes a shorter line of its own, in local time.
 */
#include "base/log/LogSinks.h"

#include <fmt/chrono.h>

#include <cstdio>

#include "base/log/StackText.h"

namespace base {

bool DefaultLogFilter::IsTrapLog(const LogMessage&, std::string_view layer, LogType type) const {
    const LogType* own = EnabledLayers.Find(std::string(layer));
    // A layer's own mask replaces the general one, it is not added to it: with Error (8) for the
    // layer and All (29) in general, a Warning (4) of that layer is dropped, since 8 & 4 is 0.
    return !HasFlag(own ? *own : EnabledLogTypes, type);
}

void FilteredLogger::Log(LogType type, std::string_view layer, const LogMessage& message) {
    if (Filter && Filter->IsTrapLog(message, layer, type)) return;
    EventLog.Invoke(type, layer, message);
    for (std::size_t i = 0; i < Loggers.size(); ++i) {   // a child may add another
        // A copy, because a child that adds another may make the vector move its elements during
        // the call.
        const auto logger = Loggers[i];
        logger->Log(type, layer, message);
    }
}

void GroupingLogger::Log(LogType type, std::string_view layer, const LogMessage& message) {
    LogMessage passed = message;
    {
        const std::lock_guard lock(_lock);
        const auto now = _now();
        const auto isSame = [&](const MessageInfo& info) {
            // Messages that hold exceptions are equal only if they share the same exception
            // object, not merely the same text.
            return info.Type == type && info.Layer == layer && info.Message == message;
        };
        // A counted repeat is kept for as long as it takes: it is told only when the message comes again.
        std::erase_if(_messages, [&](const MessageInfo& info) {
            // The incoming message's own entry stays even when its window is over, so that the
            // code below can restart it.
            return info.Count == 0 && SecondsSince(info.FirstTime, now) > _maxSeconds && !isSame(info);
        });
        const auto known = std::ranges::find_if(_messages, isSame);
        if (known == _messages.end()) {
            _messages.push_back({type, std::string(layer), message, 0, now});
        } else {
            ++known->Count;
            const float elapsed = SecondsSince(known->FirstTime, now);
            if (elapsed < _maxSeconds) return;
            // The count includes the present message. With a window of 5 s and the same text at 0,
            // 1, 2 and 7 s, the first passes, two are held back, and the last reads "[3 in
            // 7.000s]: ...". A lone late repeat passes unchanged.
            if (known->Count >= 2) passed = fmt::format("[{} in {:.3f}s]: {}", known->Count, elapsed, message.Text);
            known->Count = 0;
            known->FirstTime = now;
        }
    }
    // Outside the lock, which is not recursive: a handler may log to this object again.
    EventLog.Invoke(type, layer, passed);
}

std::string TextOf(LogType type, std::string_view layer, std::string_view message, std::string_view stackTrace) {
    using namespace std::chrono;
    const auto now = system_clock::now();
    const auto second = floor<seconds>(now);
    // Counts steps of 10 microseconds, hence five digits: 0.0421 s gives 4210, printed as "04210".
    const auto fraction = duration_cast<duration<int, std::ratio<1, 100'000>>>(now - second).count();
    std::string text =
        fmt::format("{:%Y-%m-%d %H:%M:%S}.{:05} ", fmt::gmtime(system_clock::to_time_t(second)), fraction);
    if (!layer.empty()) text.append("[").append(layer).append("] ");
    text.append(NameOf(type)).append("\n").append(message).append("\n");
    if (!stackTrace.empty()) text.append("StackTrace:\n").append(stackTrace).append("\n");
    return text + "\n";
}

void MemoryLogger::Log(LogType type, std::string_view layer, const LogMessage& message) {
    _log += TextOf(type, layer, message.Text);
}

void LoggerSystemConsole::Log(LogType type, std::string_view layer, const LogMessage& message) {
    if (type != LogType::Info && type != LogType::Warning && type != LogType::Error && type != LogType::Assert) return;
    const std::time_t now = std::chrono::system_clock::to_time_t(std::chrono::system_clock::now());
    std::string line = fmt::format("{:%H:%M:%S}. ", fmt::localtime(now));
    if (!layer.empty()) line.append("[").append(layer).append("] ");
    if (type != LogType::Info) line += NameOf(type) + "! ";
    line += message.Text + "\n";
    if (HasFlag(EnableStackTrace, type)) line += "StackTrace: '" + StackText(1) + "'\n\n\n";
    std::fputs(line.c_str(), stdout);
    std::fflush(stdout);
}

}   // namespace base
