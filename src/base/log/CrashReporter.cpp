#include "base/log/CrashReporter.h"

#include <fmt/format.h>

#include <algorithm>
#include <cerrno>
#include <cstdio>
#include <cstdlib>
#include <stdexcept>
#include <system_error>

#include "base/log/StackText.h"
#include "base/storage/FileUtils.h"

namespace base {
namespace {

constexpr const char* kReport = "_crash_report_";
constexpr const char* kReportWithoutLog = "_base_crash_report_";
constexpr int kMostReportsOfOneMoment = 1000;

std::string EntryOf(LogType type, std::string_view message, const std::string& stackTrace) {
    const DateTime now = SystemClock().UtcNow();
    const auto t = now.Split();
    std::string entry =
        fmt::format("Log{} at {:04}-{:02}-{:02}T{:02}:{:02}:{:02}.{:07}Z\n{}\n", NameOf(type), t.Year, t.Month, t.Day,
                    t.Hour, t.Minute, t.Second, now.Ticks % TimeSpan::kPerSecond, message);
    if (!stackTrace.empty()) entry += "StackTrace:\n" + stackTrace + "\n";
    return entry + std::string(78, '-') + "\r\n\n";
}

void Check(bool isDone) {
    if (!isDone) throw std::system_error(errno, std::generic_category());
}

/// False: there is such a file already, or it cannot be written.
bool WriteNewFile(const std::string& path, const std::string& text) {
    std::FILE* file = std::fopen(path.c_str(), "wbx");
    if (!file) return false;
    const bool isWritten = std::fwrite(text.data(), 1, text.size(), file) == text.size();
    if (std::fclose(file) == 0 && isWritten) return true;
    std::remove(path.c_str());
    return false;
}

}   // namespace

CrashReporter::Settings CrashReporter::Settings::BesideProgram() {
    const auto program = FileUtils::ApplicationPath();
    return {(program.parent_path() / FileUtils::DefaultCrashLogsFolderName / program.filename()).string()};
}

CrashReporter::CrashReporter(Settings settings)
    : _settings(std::move(settings)), _onLog(EngineLog::Listen([this](const auto& line) { OnLog(line); })) {
    SetInstance(this);
}

void CrashReporter::Dispose() {
    _onLog.Remove();
    if (TryInstance() == this) FreeInstance();
}

void CrashReporter::OnLog(const EngineLog::Line& line) {
    const bool isUnhandled = line.Level == LogLevel::Exception;
    if (_needQuit && !isUnhandled) return;   // `EventFinally` may wait for a thread that logs
    const std::lock_guard lock(_lock);       // a second failure waits here for the end of the program
    if (_needQuit) return;
    if (isUnhandled)
        return OnUnhandledException("UnhandledException ---> " + line.Message + "\n" + line.Stack +
                                    "\n   --- End of UnhandledException stack trace ---");
    const LogType type = ToZK(line.Level);
    if (!HasFlag(_settings.CollectLog, type)) return;
    _log.Append(EntryOf(type, line.Message, HasFlag(_settings.CollectStackTraces, type) ? StackText() : ""));
}

void CrashReporter::OnUnhandledException(std::string text) {
    _needQuit = true;
    bool isWritten = false;
    try {
        std::string failures;   // on the way; nothing may keep the report from being written
        const auto attempt = [&failures](std::string_view what, const auto& action) {
            try {
                action();
            } catch (...) {
                const std::string message = std::string(what) + MessageOf(std::current_exception());
                failures += EntryOf(LogType::Error, message, {});
            }
        };
        attempt("Can't log unhandled exception. Exception: ", [&text] {
            Check(std::puts(text.c_str()) >= 0);
            Logger::LogError(text);
        });
        attempt("Can't flush crash log. Exception: ", [] { Check(std::fflush(stdout) == 0); });
        isWritten = WriteLogToFile(kReport, _log.Text() + failures + EntryOf(LogType::Error, text, {}));
    } catch (...) {
        text = "Can't create crash report. Exception: " + MessageOf(std::current_exception()) + "\n\n" + text;
    }
    if (!isWritten && !WriteLogToFile(kReportWithoutLog, text)) return;
    try {
        EventFinally.Invoke();
    } catch (...) {   // it ends all the same
    }
    std::fflush(nullptr);
    std::_Exit(1);   // other threads still run, and would use what an orderly end destroys
}

void CrashReporter::SaveCrashLog(const std::string& message) {
    if (!SaveCrashLogInternal(kReport, message))
        throw std::runtime_error("Can't save crash log with message: " + message);
}

bool CrashReporter::SaveClientCrashLog(int accountId, const std::string& message) {
    return SaveCrashLogInternal(fmt::format("_player_{}{}", accountId, kReport), message);
}

bool CrashReporter::SaveCrashLogInternal(const std::string& kind, const std::string& message) {
    Logger::LogError(message);   // so it stands in the log, too
    const std::lock_guard lock(_lock);
    return WriteLogToFile(kind, _log.Text());
}

std::string CrashReporter::CurrentUniversalTime() { return FileUtils::NameOfTime(SystemClock().UtcNow()); }

SafeMutex CrashReporter::CreateUpdateLockMutex(std::string folder, std::string_view crashPrefixName) {
    std::ranges::replace(folder, '\\', '/');
    return SafeMutex(folder.append(crashPrefixName) + ".txt");
}

bool CrashReporter::WriteLogToFile(const std::string& kind, const std::string& text) const try {
    SafeMutex turn = CreateUpdateLockMutex(_settings.CrashPrefix, kind);
    turn.Lock();
    const std::string name = _settings.CrashPrefix + kind + CurrentUniversalTime();
    if (const auto folder = std::filesystem::path(name).parent_path(); !folder.empty())
        std::filesystem::create_directories(folder);
    for (int counter = 0;; ++counter) {
        const std::string path = FileUtils::GeneratePathWithPostfix({}, name, ".txt", counter).string();
        if (WriteNewFile(path, text)) return true;
        if (counter == kMostReportsOfOneMoment)
            throw std::runtime_error(fmt::format("Counter = {} and last file name exist in '{}'", counter + 1, path));
    }
} catch (const std::exception& error) {
    Logger::LogError(std::string("Failed WriteLogToFile. Exception: ") + error.what());
    return false;
}

}   // namespace base
