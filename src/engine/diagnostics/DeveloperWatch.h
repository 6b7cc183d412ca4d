#pragma once
#include "base/log/LoggerFile.h"
#include "engine/Fwd.h"

namespace platform {
class IDevice;
}

namespace engine {

/// For debug builds, on the main thread: each run leaves its log as a file in the device's folder "Logs", and a frame
/// that does not end becomes a failure.
class DeveloperWatch {
public:
    explicit DeveloperWatch(const platform::IDevice& device);

private:
    LoggerFile _file;
    ActionSubscription _onLog;
};

}   // namespace engine
