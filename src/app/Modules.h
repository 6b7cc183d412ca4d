#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {
class Host;
}
namespace platform {
struct ContentPaths;
}

namespace app {

/// Adds what the modules of the game bring: services, components of templates, flows and screens. The program, its
/// tools and its tests all begin with it, so that they know the same game. A new module is one line in it.
void AddModules(engine::Host& host);

/// Everything that is broken in content/, a sentence with file and line each. `begin` hears what is being read.
std::vector<std::string> FindContentFaults(const platform::ContentPaths& paths,
                                           const std::function<void(std::string_view what)>& begin = {});

/// What the modules cannot use of their tables and settings: a look of a second, which may be taken while a game runs.
std::vector<std::string> FindTableFaults(const platform::ContentPaths& paths);

}   // namespace app
