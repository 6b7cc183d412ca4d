/*
 * Collects log lines and, at the first exception line, writes a crash report, raises the final
 * event and has the device quit. Lines arrive through OnLog, which works under the lock together
 * with its two flags. At construction it can also send the reports of earlier runs and thin out
 * their folder. Failures in these steps are caught and logged, so one of them does not stop the
 * next.
 */
#include "engine/diagnostics/CrashReporter.h"

#include <fmt/format.h>
#include <unistd.h>

#include <fstream>
#include <stdexcept>
#include <system_error>

#include "base/storage/FileUtils.h"
#include "engine/diagnostics/CrashLogs.h"
#include "platform/assets/TextLines.h"
#include "platform/device/IDevice.h"

namespace engine {
namespace {

constexpr std::string_view kCrashPrefix = "crash_report";
// Ends in ".log" so that marked reports still match the search in CheckForNewCrashLogs, which
// deletes them.
constexpr std::string_view kSentSuffix = "_sended.log";
constexpr int kMostReportsOfOneMoment = 1000;
constexpr int kMostReportsKept = 20;

std::string NameOfMachine() {
    // The array is all zeros and its last byte is kept from the call, so a name that is cut off
    // still ends properly.
    char name[256] = "";
    gethostname(name, sizeof(name) - 1);
    return name;
}

// CrashLogs reads this order and these separators back with sscanf, so both must change together.
std::string UtcForLines(DateTime now) {
    const auto t = now.Split();
    return fmt::format("{:02}/{:02}/{:04} {:02}:{:02}:{:02}", t.Month, t.Day, t.Year, t.Hour, t.Minute, t.Second);
}

/// False: it has failed.
template <class F>
bool LogFailureOf(std::string_view what, F action) {
    // Takes exceptions of any type, and the result lets a caller skip what depends on success, as
    // SendCrashLogs does.
    try {
        action();
        return true;
    } catch (...) {
        EngineLog::Error(std::string(what) + MessageOf(std::current_exception()));
        return false;
    }
}

}   // namespace

// The device text is put together once and closes each report; its "Version: " line is where
// ParseCrashLog finds the version.
CrashReporter::CrashReporter(Frames& frames, platform::IDevice& device, const Clock& clock, Send send,
                             bool autoCheckForNewCrashLogs)
    : _frames(frames),
      _device(device),
      _clock(clock),
      _deviceInfo(fmt::format("{}\nDevice Name: {}\nModel: {}\nVersion: {}\n", std::string(150, '='), NameOfMachine(),
                              device.Model(), device.AppVersion())),
      _crashFolder(device.DataFolder() / FileUtils::DefaultCrashLogsFolderName),
      _logsFolder(device.DataFolder() / FileUtils::DefaultLogsFolderName),
      _send(std::move(send)),
      _autoCheckForNewCrashLogs(autoCheckForNewCrashLogs) {
    std::error_code unwritable;   // then there are no reports, and the game runs all the same
    for (const auto& folder : {_crashFolder, _logsFolder}) std::filesystem::create_directories(folder, unwritable);
    // Comes after the folders and the device text, since a line may arrive at once and need both
    // for a report.
    _onLog = EngineLog::Listen([this](const EngineLog::Line& line) { OnLog(line); });
    if (autoCheckForNewCrashLogs)
        LogFailureOf("Error while looking for crash logs: ", [this] { CheckForNewCrashLogs(); });
}

CrashReporter::~CrashReporter() { Dispose(); }

void CrashReporter::OnLog(const EngineLog::Line& line) {
    const std::lock_guard lock(_lock);
    // Handling may log failures itself, and those lines come back here; the flag drops them and so
    // prevents endless recursion. After an exception line later ones are dropped too, so this path
    // writes one report at most.
    if (_needQuit || _isHandling) return;
    _isHandling = true;
    _needQuit = line.Level == LogLevel::Exception;
    // Without CollectFullLog the log holds just the exception line. It is added before saving, so
    // the report contains it.
    if (CollectFullLog || _needQuit) LogFailureOf("Error while logging other error: ", [&] { Append(line); });
    if (_needQuit) {
        // Saved before the event is raised, so a handler that fails cannot cost the report;
        // quitting comes last.
        SaveCrashReport(_deviceInfo);
        LogFailureOf("EventFinaly is failed. Ex: ", [this] { EventFinally.Raise(); });
        // Captures the device and not `this`, because a posted action runs later and must not
        // depend on the reporter still being there.
        RunOnMainThread([&device = _device] { device.Quit(); });
    }
    _isHandling = false;
}

void CrashReporter::Append(const EngineLog::Line& line) {
    // The first two lines of an entry are what CrashLogs parses for the time of the crash.
    _crashLog.Append(fmt::format("Log:\n{} at {}\n{}\n{}\n{}\n\n", NameOf(line.Level), UtcForLines(_clock.UtcNow()),
                                 line.Message, line.Stack, std::string(78, '-')));
}

// Writes what has been collected so far without setting _needQuit, so the game goes on and later
// lines are still handled.
void CrashReporter::SaveClientCrashLog() {
    const std::lock_guard lock(_lock);
    SaveCrashReport(_deviceInfo);
}

// Both callers hold the lock, which the collected text needs.
void CrashReporter::SaveCrashReport(std::string_view additionalLog) {
    LogFailureOf("Failed on saving error log: ", [&] {
        const std::string name = fmt::format("{}_{}", kCrashPrefix, CurrentTime());
        const auto path =
            FileUtils::GeneratePath(_crashFolder, name, FileUtils::CrashLogfileExtension, kMostReportsOfOneMoment);
        std::ofstream file(path, std::ios::binary);
        file << _crashLog.Text() << additionalLog;
        // Closed by hand because the last bytes may fail to be written here, and the destructor
        // would not tell. The check after it covers opening, writing and closing together.
        file.close();
        if (!file) throw std::runtime_error(path.string() + " cannot be written");
    });
}

void CrashReporter::RunOnMainThread(std::function<void()> action) {
    if (_frames.OnMainThread()) action();
    else _frames.Post(std::move(action));
}

std::string CrashReporter::CurrentTime() const { return FileUtils::NameOfTime(_clock.UtcNow()); }

std::string CrashReporter::CrashLog() const {
    const std::lock_guard lock(_lock);
    return _crashLog.Text();
}

void CrashReporter::MaximumLogLength(std::size_t length) {
    const std::lock_guard lock(_lock);
    _crashLog.MaxLength = length;
}

void CrashReporter::CheckForNewCrashLogs() {
    // Stays set after this call, so later sends delete their reports too instead of marking them.
    RemoveCrashLogAfterSend = true;
    const std::string reports = std::string(kCrashPrefix) + "*.log";
    std::vector<std::filesystem::path> unsent;
    for (const auto& path : FileUtils::GetFiles(_crashFolder, reports)) {
        if (path.filename().string().ends_with(kSentSuffix)) CrashLogs::DeleteFile(path);
        else unsent.push_back(path);
    }
    // Sending comes before thinning out, so older reports get their chance first. Those that
    // remain count towards the limit: of 25 unsent ones the 5 oldest are then deleted.
    SendCrashLogs(unsent);
    CrashLogs::KeepNewest(_crashFolder, reports, kMostReportsKept);
}

void CrashReporter::SendCrashLogs(const std::vector<std::filesystem::path>& reports) {
    // Without a sender the reports are neither deleted nor marked.
    if (!_send) return;
    for (const auto& path : reports) {
        const auto send = [&] { _send(platform::ReadWholeFile(path, path.string())); };
        // A report that could not be read or sent keeps its name, so the next check tries it
        // again; the others still get their turn.
        if (!LogFailureOf("Error while trying to send crash log.\n", send)) continue;
        if (RemoveCrashLogAfterSend) CrashLogs::DeleteFile(path);
        else MarkCrashLogAsSent(path);
    }
}

void CrashReporter::MarkCrashLogAsSent(const std::filesystem::path& report) {
    std::filesystem::path marked = report;
    // stem() drops the extension, which the suffix brings back: crash_report_X.log becomes
    // crash_report_X_sended.log.
    marked.replace_filename(report.stem().string() + std::string(kSentSuffix));
    std::error_code failure;
    std::filesystem::rename(report, marked, failure);
    if (failure) EngineLog::Error(fmt::format("Can't rename file {}: {}", report.string(), failure.message()));
}

}   // namespace engine
