#pragma once
#include <filesystem>

#include "engine/Fwd.h"

namespace platform {
class IDevice;
}

namespace engine {

/// Where the program may write, for code that has no device at hand. `Init` comes first.
class Utils {
public:
    static void Init(const platform::IDevice& device);
    static const std::filesystem::path& ApplicationPath() noexcept { return s_applicationPath; }
    static const std::filesystem::path& SavePath() noexcept { return s_savePath; }

private:
    static inline std::filesystem::path s_applicationPath, s_savePath;
};

}   // namespace engine
