#pragma once
#include <atomic>
#include <memory>

#include "base/configuration/ConfigReloader.h"

namespace platform {
struct ContentPaths;
}

namespace app {

/// Notices when somebody changes the numbers and settings of the game, in content/balance and content/config, while it
/// runs.
class LiveContent {
public:
    explicit LiveContent(const platform::ContentPaths& paths);

    /// True once behind each change.
    bool TakeChange() noexcept { return _hasChanged->exchange(false); }

private:
    // Shared with the thread that looks at the files.
    std::shared_ptr<std::atomic<bool>> _hasChanged = std::make_shared<std::atomic<bool>>(false);
    base::ConfigReloader _reloader;
};

}   // namespace app
