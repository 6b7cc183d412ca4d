#pragma once
#include <filesystem>
#include <string>
#include <utility>
#include <vector>

#include "base/Clock.h"

namespace engine {
using namespace base;

/// The reports of crashes and the logs in the data folder of a device.
class CrashLogs {
public:
    explicit CrashLogs(std::filesystem::path dataFolder) : _dataFolder(std::move(dataFolder)) {}

    std::vector<std::filesystem::path> GetAllLogsAndCrashes() const;
    /// Logs them and their sizes.
    void CheckLogs() const;
    void DeleteLogs() const;
    /// A failure is logged.
    static void DeleteFile(const std::filesystem::path& path);
    /// Of those whose names match and sort by time.
    static void KeepNewest(const std::filesystem::path& folder, const std::string& searchPattern, std::size_t count);

    struct ReportInfo {
        std::string Version = "0";   // of the game
        DateTime Date;               // when it ended, in UTC
    };
    /// What the report lacks is logged; the version is 0 then, and the date `now`.
    static ReportInfo ParseCrashLog(const std::filesystem::path& report, DateTime now);

private:
    std::filesystem::path _dataFolder;
};

}   // namespace engine
