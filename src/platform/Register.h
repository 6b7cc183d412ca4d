#pragma once

namespace base {
class Container;
}

namespace platform {

/// Everything of which there is one: the scene, the user interface, what fingers do, sounds. The container already
/// serves the ContentPaths, the FrameLoop, the Preferences and the Localization.
void RegisterPlatform(base::Container& services);

}   // namespace platform
