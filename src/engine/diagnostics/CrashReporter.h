#pragma once
#include <atomic>
#include <filesystem>
#include <functional>
#include <mutex>
#include <string>

#include "base/Clock.h"
#include "base/log/EngineLog.h"
#include "base/log/RollingLog.h"
#include "base/log/UncaughtExceptionLog.h"
#include "base/tasks/Frames.h"
#include "engine/Fwd.h"

namespace platform {
class IDevice;
}

namespace engine {

/// Remembers what the log says. When a line of exception level comes, it writes all of it to a crash report and asks
/// the game to quit: whoever goes on after a failure that nobody handled may damage what is saved. It also catches
/// exceptions that nothing catches, on any thread.
///
/// Made first, on the main thread, and alive until the end.
class CrashReporter : public virtual Object {
public:
    /// Hands the reports of earlier runs to `send`, if there is a service that takes them, and deletes them. What
    /// cannot be sent is kept for the next start, the newest at least.
    CrashReporter(Frames& frames, platform::IDevice& device, const Clock& clock,
                  std::function<void(const std::string& report)> send = {});
    ~CrashReporter() override;
    void Dispose() { _onLog.Remove(); }

    /// After a report has been written and before the game is asked to quit.
    Event<> EventFinally;

    /// Writes a report now and lets the game go on.
    void SaveClientCrashLog();

    /// Whether it has asked the game to quit.
    bool HasEndedGame() const noexcept { return _needQuit; }

    const std::filesystem::path& CrashFolder() const noexcept { return _crashFolder; }
    /// False: a report holds only the line that ended the game.
    bool CollectFullLog = true;

private:
    void CheckForNewCrashLogs(const std::function<void(const std::string& report)>& send);
    bool Send(const std::filesystem::path& path, const std::function<void(const std::string& report)>& send);
    void OnLog(const EngineLog::Line& line);
    void Append(const EngineLog::Line& line);
    void SaveCrashReport(std::string_view additionalLog);
    void RunOnMainThread(std::function<void()> action);

    Frames& _frames;
    platform::IDevice& _device;
    const Clock& _clock;
    std::string _deviceInfo;   // asked for at once: a crash may come from any thread
    std::filesystem::path _crashFolder;
    ActionSubscription _onLog;

    // Whatever it logs itself comes back on the same thread.
    std::recursive_mutex _lock;
    RollingLog _crashLog{128'000};
    bool _isHandling = false;
    std::atomic<bool> _needQuit = false;   // read without the lock
    UncaughtExceptionLog _uncaught;
};

}   // namespace engine
