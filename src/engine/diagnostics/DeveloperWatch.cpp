/*
 * Writes the log lines of this run to a new file, limits how many such files are kept, and starts
 * the watch for frames that hang.
 */
#include "engine/diagnostics/DeveloperWatch.h"

#include "base/storage/FileUtils.h"
#include "base/threads/SyncContextUtils.h"
#include "engine/diagnostics/CrashLogs.h"
#include "engine/diagnostics/LogBridges.h"
#include "engine/runtime/Utils.h"

namespace engine {
namespace {

constexpr int kMostRuns = 20;
constexpr std::chrono::seconds kLongestFrame(30);   // opening a battle without optimisation takes a while

std::string NewFile(const platform::IDevice& device) {
    Utils::Init(device);
    const auto path = FileUtils::CreateLogfilePath(Utils::SavePath(), "run ?DATE?");
    // Leaves room for the file of this run: 19 old ones and the new one make 20.
    CrashLogs::KeepNewest(path.parent_path(), "run *.txt", kMostRuns - 1);
    return path.string();
}

}   // namespace

// The file is declared before the subscription, so it exists when the first line arrives and goes
// only after the last.
DeveloperWatch::DeveloperWatch(const platform::IDevice& device)
    : _file(NewFile(device)), _onLog(EngineLog::Listen([this](const EngineLog::Line& line) { Log(_file, line); })) {
    SyncContextUtils::BeginDetectHang(ISyncContext::Current(), kLongestFrame);
}

}   // namespace engine
