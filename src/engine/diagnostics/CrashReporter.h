#pragma once
#include <atomic>
#include <filesystem>
#include <functional>
#include <mutex>
#include <string>
#include <vector>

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
    using Send = std::function<void(const std::string& report)>;

    /// `send` hands a report to a service that takes them, if there is one. At once it gets those of earlier runs,
    /// unless `autoCheckForNewCrashLogs` says otherwise.
    CrashReporter(Frames& frames, platform::IDevice& device, const Clock& clock, Send send = {},
                  bool autoCheckForNewCrashLogs = true);
    ~CrashReporter() override;
    void Dispose() { _onLog.Remove(); }

    /// After a report has been written and before the game is asked to quit.
    Event<> EventFinally;

    /// Writes a report now and lets the game go on.
    void SaveClientCrashLog();

    /// Sends all reports that lie there and deletes them. What cannot be sent is kept for the next start, the newest at
    /// least.
    void CheckForNewCrashLogs();
    void SendCrashLogs(const std::vector<std::filesystem::path>& reports);
    /// Whether a report is deleted when it has been sent, or marked as sent. Each check sets it.
    bool RemoveCrashLogAfterSend = false;
    /// Gives it another name, by which the next check deletes it. A failure is logged.
    static void MarkCrashLogAsSent(const std::filesystem::path& report);

    /// Whether it has asked the game to quit.
    bool HasEndedGame() const noexcept { return _needQuit; }

    const std::filesystem::path& CrashFolder() const noexcept { return _crashFolder; }
    const std::filesystem::path& LogsFolder() const noexcept { return _logsFolder; }
    bool AutoCheckForNewCrashLogs() const noexcept { return _autoCheckForNewCrashLogs; }
    /// What the log has said so far, as a report would hold it.
    std::string CrashLog() const;
    /// Bytes; the oldest lines go first.
    void MaximumLogLength(std::size_t length);
    /// False: a report holds only the line that ended the game.
    bool CollectFullLog = true;

protected:
    /// As it stands in the reports' names.
    std::string CurrentTime() const;

private:
    void OnLog(const EngineLog::Line& line);
    void Append(const EngineLog::Line& line);
    void SaveCrashReport(std::string_view additionalLog);
    void RunOnMainThread(std::function<void()> action);

    Frames& _frames;
    platform::IDevice& _device;
    const Clock& _clock;
    std::string _deviceInfo;   // asked for at once: a crash may come from any thread
    const std::filesystem::path _crashFolder, _logsFolder;
    const Send _send;
    const bool _autoCheckForNewCrashLogs;
    ActionSubscription _onLog;

    // Whatever it logs itself comes back on the same thread.
    mutable std::recursive_mutex _lock;
    RollingLog _crashLog{128'000};
    bool _isHandling = false;
    std::atomic<bool> _needQuit = false;   // read without the lock
    UncaughtExceptionLog _uncaught;
};

}   // namespace engine
