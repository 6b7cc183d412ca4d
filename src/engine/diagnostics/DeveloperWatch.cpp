#include "engine/diagnostics/DeveloperWatch.h"

#include "base/log/EngineLog.h"
#include "base/storage/FileUtils.h"
#include "base/threads/SyncContextUtils.h"
#include "engine/diagnostics/CrashLogs.h"
#include "platform/device/IDevice.h"

namespace engine {
namespace {

constexpr int kMostRuns = 20;
constexpr std::chrono::seconds kLongestFrame(30);   // opening a battle without optimisation takes a while

std::string NewFile(const platform::IDevice& device) {
    const auto path = FileUtils::CreateLogfilePath(device.DataFolder(), "run ?DATE?");
    CrashLogs::KeepNewest(path.parent_path(), "run *.txt", kMostRuns - 1);
    return path.string();
}

}   // namespace

DeveloperWatch::DeveloperWatch(const platform::IDevice& device)
    : _file(NewFile(device)), _onLog(EngineLog::Listen([this](const EngineLog::Line& line) {
          const std::string stack = line.Stack.empty() ? "" : "\n" + line.Stack;
          _file.Log(TypeOf(line.Level), Logger::DefaultLayer, line.Message + stack);
      })) {
    SyncContextUtils::BeginDetectHang(ISyncContext::Current(), kLongestFrame);
}

}   // namespace engine
