#include "engine/diagnostics/CrashReporter.h"

#include <fmt/format.h>
#include <unistd.h>

#include <cstdlib>
#include <fstream>
#include <stdexcept>
#include <system_error>
#include <vector>

#include "platform/assets/TextLines.h"
#include "platform/device/IDevice.h"

namespace engine {
namespace {

constexpr std::string_view kCrashPrefix = "crash_report";
constexpr std::string_view kSentSuffix = "_sended.log";
constexpr int kMostReportsOfOneMoment = 1000;

[[noreturn]] void ReportAndEnd() {
    if (const auto error = std::current_exception()) EngineLog::Exception(error, "an exception that nothing caught");
    std::abort();
}

std::string NameOfMachine() {
    char name[256] = "";
    gethostname(name, sizeof(name) - 1);
    return name;
}

std::string UtcForNames(DateTime now) {
    const auto t = now.Split();
    return fmt::format("{:04}-{:02}-{:02} {:02}.{:02}.{:02} {:03}", t.Year, t.Month, t.Day, t.Hour, t.Minute, t.Second,
                       now.Ticks / 10'000 % 1000);
}

std::string UtcForLines(DateTime now) {
    const auto t = now.Split();
    return fmt::format("{:02}/{:02}/{:04} {:02}:{:02}:{:02}", t.Month, t.Day, t.Year, t.Hour, t.Minute, t.Second);
}

}   // namespace

CrashReporter::CrashReporter(Frames& frames, platform::IDevice& device, const Clock& clock,
                             std::function<void(const std::string& report)> send)
    : _frames(frames),
      _device(device),
      _clock(clock),
      _deviceInfo(fmt::format("{}\nDevice Name: {}\nModel: {}\nVersion: {}\n", std::string(150, '='), NameOfMachine(),
                              device.Model(), device.AppVersion())),
      _crashFolder(device.DataFolder() / "Crashes"),
      _terminateBefore(std::set_terminate(ReportAndEnd)) {
    std::error_code unwritable;   // then there are no reports, and the game runs all the same
    std::filesystem::create_directories(_crashFolder, unwritable);
    _listener = EngineLog::Listen([this](const EngineLog::Line& line) { OnLog(line); });
    CheckForNewCrashLogs(send);
}

CrashReporter::~CrashReporter() { Dispose(); }

void CrashReporter::Dispose() {
    if (!_listener) return;
    EngineLog::Unlisten(std::exchange(_listener, 0));
    std::set_terminate(_terminateBefore);
}

void CrashReporter::OnLog(const EngineLog::Line& line) {
    const std::lock_guard lock(_lock);
    if (_needQuit || _isHandling) return;
    _isHandling = true;
    _needQuit = line.Level == LogLevel::Exception;
    if (CollectFullLog || _needQuit) Append(line);
    if (_needQuit) {
        _crashLog += _deviceInfo;
        SaveCrashReport({});
        try {
            EventFinaly.Raise();
        } catch (...) {
            EngineLog::Error("EventFinaly is failed. Ex: " + MessageOf(std::current_exception()));
        }
        RunOnMainThread([&device = _device] { device.Quit(); });
    }
    _isHandling = false;
}

void CrashReporter::Append(const EngineLog::Line& line) {
    if (_crashLog.size() > MaximumLogLength) {
        // Whole lines, as few as will do.
        const auto end = _crashLog.find('\n', _crashLog.size() - MaximumLogLength - 1);
        _crashLog.erase(0, end == std::string::npos ? end : end + 1);
    }
    _crashLog += fmt::format("Log:\n{} at {}\n{}\n{}\n{}\n\n", NameOf(line.Level), UtcForLines(_clock.UtcNow()),
                             line.Message, line.Stack, std::string(78, '-'));
}

void CrashReporter::SaveClientCrashLog() {
    const std::lock_guard lock(_lock);
    SaveCrashReport(_deviceInfo);
}

void CrashReporter::SaveCrashReport(std::string_view additionalLog) {
    try {
        const std::string name = fmt::format("{}_{}", kCrashPrefix, UtcForNames(_clock.UtcNow()));
        std::filesystem::path path = _crashFolder / (name + ".log");
        for (int i = 1; std::filesystem::exists(path); ++i) {
            if (i == kMostReportsOfOneMoment)
                throw std::runtime_error("there are too many reports, up to " + path.string());
            path = _crashFolder / fmt::format("{}_{}.log", name, i);
        }
        std::ofstream file(path, std::ios::binary);
        file << _crashLog << additionalLog;
        file.close();
        if (!file) throw std::runtime_error(path.string() + " cannot be written");
    } catch (const std::exception& error) {
        EngineLog::Error(std::string("Failed on saving error log: ") + error.what());
    }
}

void CrashReporter::RunOnMainThread(std::function<void()> action) {
    if (_frames.OnMainThread()) action();
    else _frames.Post(std::move(action));
}

void CrashReporter::CheckForNewCrashLogs(const std::function<void(const std::string& report)>& send) {
    std::vector<std::filesystem::path> reports;
    std::error_code missing;
    for (const auto& entry : std::filesystem::directory_iterator(_crashFolder, missing)) {
        const std::string name = entry.path().filename().string();
        if (name.starts_with(kCrashPrefix) && name.ends_with(".log")) reports.push_back(entry.path());
    }
    for (const auto& path : reports) {
        try {
            const bool isSent = path.filename().string().ends_with(kSentSuffix);
            if (send && !isSent) send(platform::ReadWholeFile(path, path.string()));
        } catch (const std::exception& error) {
            EngineLog::Error(std::string("Error while trying to send crash log.\n") + error.what());
            continue;
        }
        std::error_code failure;
        if (!std::filesystem::remove(path, failure) && failure) {
            EngineLog::Error(fmt::format("Can't delete file:[{}]; exception:{}", path.string(), failure.message()));
        }
    }
}

}   // namespace engine
