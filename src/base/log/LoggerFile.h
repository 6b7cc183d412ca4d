#pragma once
#include <atomic>
#include <cstdio>
#include <memory>
#include <optional>
#include <string>
#include <thread>

#include "base/Clock.h"
#include "base/log/LogSinks.h"
#include "base/threads/AsyncActionSynchronizationContext.h"
#include "base/threads/DdMonitor.h"

namespace base {

/// Appends each message to a file, with its time in UTC. Any thread may log; no other `LoggerFile` may have the file.
class LoggerFile final : public ILogger {
public:
    enum Mode {
        UseSyncContext = 1,   // a worker writes. Without it whoever logs writes, and hears of failures
        FlushOnThread = 2,    // every `FlushInterval`
        FlushImmediate = 4,
    };
    /// Stands in the path for the time at which the file is opened.
    static constexpr std::string_view DatetimeFilenameFormat = "?DATE?";

    /// `writeMode` is a sum of modes.
    explicit LoggerFile(std::string path, int writeMode = UseSyncContext | FlushImmediate,
                        TimeSpan fileSplitNextAttemptDelay = TimeSpan::FromSeconds(60));
    ~LoggerFile() override { Dispose(); }

    void Log(LogType type, std::string_view layer, const LogMessage& message) override;
    /// Writes now, on this thread.
    void LogToFile(LogType type, std::string_view layer, std::string_view message, std::string_view stackTrace);
    /// A failure is logged.
    void Flush();
    /// Ends the file when all that was logged stands in it. What comes later is dropped.
    void Dispose();

    /// The messages that tell where they come from.
    std::atomic<LogType> EnableStackTrace = LogType::None;
    /// Bytes. After them the file is ended and another begun, so the path must hold the time. 0: no limit.
    std::atomic<int> MaxFileSize = 0;
    std::atomic<int> FlushInterval = 1000;   // milliseconds

    int WriteMode() const noexcept { return _writeMode; }
    /// Whether the file has grown so long that another has to follow, and one may be begun now.
    bool IsNeedSplitFile() const;
    /// After another file could not be begun: how long it goes on in this one, and until when.
    TimeSpan FileSplitNextAttemptDelay() const noexcept { return _fileSplitNextAttemptDelay; }
    std::optional<DateTime> FileSplitNextAttempt() const;

    /// The time as it stands in names and at both ends of a file.
    static std::string UtcNow();

private:
    struct Close {
        void operator()(std::FILE* file) const noexcept { std::fclose(file); }
    };
    using File = std::unique_ptr<std::FILE, Close>;

    File OpenFile() const;
    void FlushInIntervals(const std::stop_token& end);
    void Report(std::string_view what, const std::exception& error) noexcept;

    // Under the lock.
    void Begin(File file);
    void End();
    void Write(std::string_view text);
    void WriteMessage(std::string_view text);
    void FlushFile();
    void SplitFile();

    const std::string _path;
    const int _writeMode;
    const TimeSpan _fileSplitNextAttemptDelay;
    mutable DdLock _lock{"log file"};
    File _file;
    std::optional<DateTime> _fileSplitNextAttempt;
    std::atomic<bool> _isFailing = false;
    std::optional<AsyncActionSynchronizationContext> _worker;
    std::jthread _flushing;
};

}   // namespace base
