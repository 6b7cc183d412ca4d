#pragma once
#include <functional>
#include <string>
#include <vector>

#include "platform/assets/ContentPaths.h"

namespace bake {

/// One file of the baked folder. `Make` writes it as a platform::BakedFile of that name and version, on any thread.
struct Work {
    std::string Name;
    std::uint32_t Version;
    std::function<void()> Make;
};

// What is baked. A new kind is one function here that lists its works, and its name in main.cpp.
std::vector<Work> Fonts(const platform::ContentPaths& paths);
std::vector<Work> Figures(const platform::ContentPaths& paths);
std::vector<Work> Sounds(const platform::ContentPaths& paths);
std::vector<Work> Pictures(const platform::ContentPaths& paths);

}   // namespace bake
