#pragma once
#include <functional>
#include <string>
#include <vector>

#include "platform/assets/ContentPaths.h"

namespace bake {

struct Result {
    std::string Bytes;
    std::vector<std::string> Sources;   // relative to content/
};

/// One file of the baked folder. `Make` runs on any thread.
struct Work {
    std::string Name;        // relative to the baked folder
    std::uint32_t Version;   // of the code behind Make; see platform::BakedFile
    std::function<Result()> Make;
};

// What is baked. A new kind is one function here that lists its works, and its name in main.cpp.
std::vector<Work> Figures(const platform::ContentPaths& paths);
std::vector<Work> Sounds(const platform::ContentPaths& paths);

}   // namespace bake
