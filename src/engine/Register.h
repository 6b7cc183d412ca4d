#pragma once
#include "engine/Fwd.h"

namespace platform {
struct ContentPaths;
}

namespace engine {

/// Adds the framework to a container that serves the platform's objects: frames, preferences, texts, user interface,
/// templates and sounds. Reads the configurations of content/config. Saved state, flows and screens come from
/// the modules of the game; then `PrecedentModule` starts it all.
void RegisterEngine(Container& services, PrecedentRegistry& registry, const platform::ContentPaths& paths);

}   // namespace engine
