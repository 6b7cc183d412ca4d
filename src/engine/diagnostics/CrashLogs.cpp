/*
 * Lists the crash reports and logs of a data folder, and measures, deletes or reads them.
 * Deletions go through DeleteFile, so one failure is logged and the rest continue. ParseCrashLog
 * reads back the layout that CrashReporter writes: entries that begin with "Log:", then the device
 * text with the version.
 */
#include "engine/diagnostics/CrashLogs.h"

#include <fmt/format.h>

#include <cstdio>

#include "base/log/EngineLog.h"
#include "base/storage/FileUtils.h"
#include "platform/assets/TextLines.h"

namespace engine {
namespace {

/// The time at which the last line of the log came, which is that of the crash.
std::optional<DateTime> TimeOfLastLine(const std::string& report) {
    // Searches from the end, as each collected line has its own "Log:" head. `%*s` skips the level
    // name and is not counted, so a full match is 6, and with fewer some variables would be unset.
    // The order is month before day.
    const auto begin = report.rfind("Log:\n");
    int month, day, year, hour, minute, second;
    if (begin == std::string::npos || std::sscanf(report.c_str() + begin, "Log:\n%*s at %d/%d/%d %d:%d:%d", &month,
                                                  &day, &year, &hour, &minute, &second) != 6)
        return {};
    return DateTime::From(year, month, day, hour, minute, second);
}

}   // namespace

std::vector<std::filesystem::path> CrashLogs::GetAllLogsAndCrashes() const {
    std::vector<std::filesystem::path> all;
    const auto add = [&](std::string_view folder, std::string_view extension) {
        const auto path = _dataFolder / folder;
        // A folder that does not exist adds nothing.
        if (!std::filesystem::exists(path)) return;
        for (auto& file : FileUtils::GetFiles(path, "*" + std::string(extension))) all.push_back(std::move(file));
    };
    add(FileUtils::DefaultCrashLogsFolderName, FileUtils::CrashLogfileExtension);
    add(FileUtils::DefaultLogsFolderName, FileUtils::LogfileExtension);
    return all;
}

void CrashLogs::CheckLogs() const {
    const auto all = GetAllLogsAndCrashes();
    std::uintmax_t total = 0;
    for (const auto& file : all) {
        const auto size = std::filesystem::file_size(file);
        total += size;
        EngineLog::Info(fmt::format("logs: found:{}, size:{}", file.string(), size));
    }
    // Whole megabytes of 1,000,000 bytes, rounded down: 2,999,999 bytes show as 2.
    EngineLog::Info(fmt::format("logs: count:{}, size:{}, MB:{}", all.size(), total, total / 1'000'000));
}

void CrashLogs::DeleteLogs() const {
    for (const auto& file : GetAllLogsAndCrashes()) DeleteFile(file);
    EngineLog::Info("logs: all logs removed");
}

void CrashLogs::DeleteFile(const std::filesystem::path& path) {
    std::error_code failure;
    // remove also returns false for a file that is not there, without an error code; that case is
    // not logged.
    if (!std::filesystem::remove(path, failure) && failure)
        EngineLog::Error(fmt::format("Can't delete file:[{}]; exception:{}", path.string(), failure.message()));
}

void CrashLogs::KeepNewest(const std::filesystem::path& folder, const std::string& searchPattern, std::size_t count) {
    auto files = FileUtils::GetFiles(folder, searchPattern);
    // Descending names put the newest first, so deletion starts at index `count`: of 23 files with
    // a count of 20, indexes 20 to 22 go, the three oldest. With no more files than `count`
    // nothing is deleted.
    std::ranges::sort(files, std::greater());
    for (std::size_t i = count; i < files.size(); ++i) DeleteFile(files[i]);
}

CrashLogs::ReportInfo CrashLogs::ParseCrashLog(const std::filesystem::path& path, DateTime now) {
    constexpr std::string_view version = "\nVersion: ";
    const std::string report = platform::ReadWholeFile(path, path.string());
    ReportInfo info{.Date = now};
    // The last match is taken because logged messages stand before the device text and may hold
    // the same words. The search for the line end starts at begin + 1 to pass the newline that
    // opens the match: with begin 100 and the next newline at 113, the 10 characters of the mark
    // leave 3, such as "1.4".
    if (const auto begin = report.rfind(version); begin != std::string::npos)
        info.Version = report.substr(begin + version.size(), report.find('\n', begin + 1) - begin - version.size());
    else EngineLog::Error("The version is missed in crashreport " + path.string());
    if (const auto time = TimeOfLastLine(report)) info.Date = *time;
    else EngineLog::Error("The time is missed in crashreport " + path.string());
    return info;
}

}   // namespace engine
