#pragma once
#include <atomic>
#include <mutex>
#include <string>

#include "base/log/ActionNative.h"
#include "base/log/EngineLog.h"
#include "base/log/Logger.h"
#include "base/log/RollingLog.h"
#include "base/log/UncaughtExceptionLog.h"
#include "base/objects/Singleton.h"
#include "base/threads/SafeMutex.h"

namespace base {

/// Ends a program at the first failure that nobody handles, on any thread, and leaves a report: what the log said, and
/// the failure. For tools; the game has a reporter of its own, and a program has one of them at most.
class CrashReporter final : public SingletonManual<CrashReporter> {
public:
    struct Settings {
        std::string CrashPrefix;   // of the reports' names, with their folder
        LogType CollectLog = RemoveFlag(LogType::All, LogType::Info);
        LogType CollectStackTraces = LogType::None;
        std::size_t CrashReportMaxLength = 0x280000;   // of the log; then the oldest lines go

        /// The reports lie in the folder "Crashes" beside this program.
        static Settings BesideProgram();
    };

    explicit CrashReporter(Settings settings);
    ~CrashReporter() { Dispose(); }
    CrashReporter(const CrashReporter&) = delete;
    void Dispose();

    /// The last thing before the program ends.
    ActionNative<> EventFinally;

    // These write a report now, and the program goes on.

    /// Raises when it cannot be written.
    void SaveCrashLog(const std::string& message);
    /// False when it cannot be written.
    bool SaveClientCrashLog(int accountId, const std::string& message);

    /// The time as it stands in the reports' names.
    static std::string CurrentUniversalTime();
    /// Held while a report of that kind is written: programs with the same prefix take turns.
    static SafeMutex CreateUpdateLockMutex(std::string folder, std::string_view crashPrefixName);

private:
    void OnLog(const EngineLog::Line& line);
    void OnUnhandledException(std::string text);
    bool SaveCrashLogInternal(const std::string& kind, const std::string& message);
    bool WriteLogToFile(const std::string& kind, const std::string& text) const;

    const Settings _settings;
    std::recursive_mutex _lock;   // what it logs itself comes back on the same thread
    RollingLog _log{_settings.CrashReportMaxLength};
    std::atomic<bool> _needQuit = false;
    ActionSubscription _onLog;
    UncaughtExceptionLog _uncaught;
};

}   // namespace base
