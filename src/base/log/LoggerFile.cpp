/*
 * Messages are appended to a file by the thread that logs or by a worker, and a file that reaches
 * its size limit is followed by another. The constructor opens the file before it starts the
 * worker and the flushing thread, which both use it; `Dispose` ends those two before it closes the
 * file. One lock guards the file and the time of the next split attempt. Failed writes throw: a
 * direct caller gets the exception, while the worker and the flushes report it through the general
 * log.
 */
#include "base/log/LoggerFile.h"

#include <fcntl.h>
#include <sys/file.h>
#include <sys/stat.h>

#include <cerrno>
#include <condition_variable>
#include <stdexcept>
#include <system_error>

#include "base/log/StackText.h"
#include "base/storage/FileUtils.h"

namespace base {
namespace {

constexpr std::size_t kBufferSize = 0x20000;
constexpr std::string_view kByteOrderMark = "\xEF\xBB\xBF";
constexpr std::string_view kSplit = "--- split file ---\n";

DateTime Now() { return SystemClock().UtcNow(); }

// Has to follow the failed call directly, because it reads `errno`, which a later call may change.
void Check(bool isDone, const std::string& what = {}) {
    if (!isDone) throw std::system_error(errno, std::generic_category(), what);
}

off_t SizeOf(std::FILE* file) {
    struct stat state {};
    Check(::fstat(::fileno(file), &state) == 0);
    return state.st_size;
}

}   // namespace

LoggerFile::LoggerFile(std::string path, int writeMode, TimeSpan fileSplitNextAttemptDelay)
    : _path(std::move(path)), _writeMode(writeMode), _fileSplitNextAttemptDelay(fileSplitNextAttemptDelay) {
    Begin(OpenFile());
    if (_writeMode & UseSyncContext) _worker.emplace();
    if (_writeMode & FlushOnThread) _flushing = std::jthread([this](const auto& end) { FlushInIntervals(end); });
}

std::string LoggerFile::UtcNow() { return FileUtils::NameOfTime(Now()); }

void LoggerFile::Dispose() {
    if (_worker) _worker->Dispose();
    if (_flushing.joinable()) {
        _flushing.request_stop();
        // Joined before the lock is taken: the thread's last flush needs that lock, and waiting
        // for it while holding the lock would never end.
        _flushing.join();
    }
    try {
        const auto lock = DdMonitor::Lock(_lock);
        if (_file) End();
    } catch (const std::exception& error) {
        Report("Can't end log file. Exception: ", error);
    }
}

void LoggerFile::Log(LogType type, std::string_view layer, const LogMessage& message) {
    // Taken here and not in the posted action, where the stack would be the worker's.
    std::string stackTrace = HasFlag(EnableStackTrace, type) ? StackText(1) : std::string();
    if (!_worker) return LogToFile(type, layer, message.Text, stackTrace);
    // The layer and the text are copied, since the caller's may be gone when the worker gets to
    // them.
    _worker->Post([this, type, layer = std::string(layer), text = message.Text, stackTrace = std::move(stackTrace)] {
        try {
            LogToFile(type, layer, text, stackTrace);
        } catch (const std::exception& error) {
            Report("Can't write log file. Exception: ", error);
        }
    });
}

void LoggerFile::LogToFile(LogType type, std::string_view layer, std::string_view message,
                           std::string_view stackTrace) {
    const auto lock = DdMonitor::Lock(_lock);
    if (!_file) return;
    WriteMessage(TextOf(type, layer, message, stackTrace));
    if (IsNeedSplitFile()) SplitFile();
    _isFailing = false;
}

void LoggerFile::Flush() {
    try {
        const auto lock = DdMonitor::Lock(_lock);
        if (_file) FlushFile();
    } catch (const std::exception& error) {
        Report("Can't flush log file. Exception: ", error);
    }
}

void LoggerFile::FlushInIntervals(const std::stop_token& end) {
    std::mutex mutex;
    std::condition_variable_any woken;
    std::unique_lock lock(mutex);
    while (!end.stop_requested()) {
        // The condition is never true, so only the elapsed interval or a stop request ends the
        // wait. After a stop request one more flush follows.
        woken.wait_for(lock, end, std::chrono::milliseconds(FlushInterval), [] { return false; });
        Flush();
    }
}

/// Once, until something has been written again: this file may itself be where such a message goes.
void LoggerFile::Report(std::string_view what, const std::exception& error) noexcept {
    if (_isFailing.exchange(true)) return;
    try {
        Logger::LogError(std::string(what) + error.what());
    } catch (const std::exception&) {   // as expected
    }
}

LoggerFile::File LoggerFile::OpenFile() const {
    std::string path = _path;
    auto macro = path.find(DatetimeFilenameFormat);
    // The limit is still 0 when the constructor opens the first file, so a path without the macro
    // is refused only once a split is tried.
    if (macro == std::string::npos && MaxFileSize > 0)
        throw std::logic_error("For using MaxFileSize you must use macros ?DATE? in filename");
    for (; macro != std::string::npos; macro = path.find(DatetimeFilenameFormat))
        path.replace(macro, DatetimeFilenameFormat.size(), UtcNow());

    const int handle = ::open(path.c_str(), O_WRONLY | O_APPEND | O_CREAT | O_CLOEXEC, 0644);
    Check(handle >= 0, path);
    File file(::fdopen(handle, "a"));
    // Does not wait: a file locked through another handle is an error at once. This also holds for
    // a split whose new name equals the current one, as the old file is still open and locked.
    // Closing the file gives the lock up.
    Check(::flock(handle, LOCK_EX | LOCK_NB) == 0, path);
    // Must come before the first write to the stream.
    std::setvbuf(file.get(), nullptr, _IOFBF, kBufferSize);
    return file;
}

void LoggerFile::Begin(File file) {
    _file = std::move(file);
    // Only an empty file gets the mark; one that is continued would have it in the middle.
    if (SizeOf(_file.get()) == 0) Write(kByteOrderMark);
    Write("Start log at " + UtcNow() + "\n\n");
    FlushFile();
}

void LoggerFile::End() {
    Write("\nEnd log at " + UtcNow() + "\n");
    FlushFile();
    _file.reset();
}

void LoggerFile::Write(std::string_view text) {
    Check(std::fwrite(text.data(), 1, text.size(), _file.get()) == text.size());
}

void LoggerFile::WriteMessage(std::string_view text) {
    Write(text);
    if (_writeMode & FlushImmediate) FlushFile();
}

void LoggerFile::FlushFile() { Check(std::fflush(_file.get()) == 0); }

bool LoggerFile::IsNeedSplitFile() const {
    // `LogToFile` calls this with the lock already held, so the lock must admit its own thread
    // again.
    const auto lock = DdMonitor::Lock(_lock);
    // The size is what has reached the system, without the text still in the buffer. Unless each
    // message is flushed, the split can therefore come up to about 131072 bytes (`kBufferSize`)
    // late.
    return _file && MaxFileSize > 0 && SizeOf(_file.get()) >= MaxFileSize &&
           (!_fileSplitNextAttempt || Now() >= *_fileSplitNextAttempt);
}

std::optional<DateTime> LoggerFile::FileSplitNextAttempt() const {
    const auto lock = DdMonitor::Lock(_lock);
    return _fileSplitNextAttempt;
}

void LoggerFile::SplitFile() {
    File next;
    try {
        // The next file is opened before the present one is ended, so after a failure logging
        // continues where it was.
        next = OpenFile();
    } catch (const std::system_error& error) {
        // With the default delay of 60 s, a failure at 12:00:00 puts off the next attempt until
        // 12:01:00.
        _fileSplitNextAttempt = Now() + _fileSplitNextAttemptDelay;
        // Not by `Log`: without a delay, that would try again at once.
        return WriteMessage(TextOf(LogType::Warning, {}, std::string("Failed to split file log: ") + error.what()));
    }
    _fileSplitNextAttempt.reset();
    Write(kSplit);
    End();
    Begin(std::move(next));
    Write(kSplit);
}

}   // namespace base
