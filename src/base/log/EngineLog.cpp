#include "base/log/EngineLog.h"

#include <atomic>
#include <cstdio>
#include <mutex>

#include "base/log/StackText.h"
#include "base/tasks/Cancellation.h"
#include "base/tasks/Failure.h"

namespace base {
namespace {

struct Sinks {
    ActionNative<const EngineLog::Line&> Listeners;
    std::mutex Lock;   // of the output
    std::shared_ptr<EngineLog::Sink> Output;
};
Sinks& All() {
    static auto* sinks = new Sinks();   // never destroyed: others log while the program ends
    return *sinks;
}

std::atomic<LogLevel> filter = LogLevel::Log;

void PassOn(const EngineLog::Line& line) {
    const auto output = [] {
        const std::lock_guard lock(All().Lock);
        return All().Output;
    }();
    if (output) (*output)(line);
    else EngineLog::Print(line);
    All().Listeners.Invoke(line);
}

}   // namespace

std::string_view NameOf(LogLevel level) noexcept {
    constexpr std::string_view names[] = {"Error", "Assert", "Warning", "Log", "Exception"};
    return names[static_cast<int>(level)];
}

void EngineLog::Write(LogLevel level, std::string_view message) {
    const LogLevel limit = filter;
    const bool passes = level == LogLevel::Exception || (limit != LogLevel::Exception && level <= limit);
    if (passes) PassOn({level, std::string(message), level == LogLevel::Exception ? StackText(1) : std::string()});
}

void EngineLog::Error(const std::exception_ptr& error, std::string_view during) {
    Error(std::string(during) + ": " + MessageOf(error) + Failure::PlacesOf(error));
}

void EngineLog::Exception(const std::exception_ptr& error, std::string_view during) {
    std::string message = MessageOf(error) + Failure::PlacesOf(error);
    if (!during.empty()) message = std::string(during) + ": " + message;
    PassOn({LogLevel::Exception, message, StackText(1)});
}

void EngineLog::SetFilter(LogLevel level) noexcept { filter = level; }
LogLevel EngineLog::Filter() noexcept { return filter; }

ActionSubscription EngineLog::Listen(Sink listener) { return All().Listeners.Subscribe(std::move(listener)); }

void EngineLog::Print(const Line& line) {
    const bool isPlain = line.Level == LogLevel::Log;
    std::FILE* to = isPlain ? stdout : stderr;
    const std::string prefix = isPlain ? "" : std::string(NameOf(line.Level)) + ": ";
    std::fprintf(to, "%s%s\n", prefix.c_str(), line.Message.c_str());
    std::fflush(to);
}

void EngineLog::SetOutput(Sink output) {
    const std::lock_guard lock(All().Lock);
    All().Output = output ? std::make_shared<Sink>(std::move(output)) : nullptr;
}

void MakeUnhandled(const std::exception_ptr& error, std::string_view during) noexcept {
    if (!error || IsCancellation(error)) return;
    try {
        EngineLog::Exception(error, during);
    } catch (...) {
        std::fputs("A failure could not be logged.\n", stderr);
    }
}

std::string MessageOf(const std::exception_ptr& error) {
    if (!error) return "no error";
    try {
        std::rethrow_exception(error);
    } catch (const std::exception& e) {
        return e.what();
    } catch (const OperationCancelled&) {
        return "cancelled";
    } catch (...) {
        return "a failure of unknown type";
    }
}

}   // namespace base
