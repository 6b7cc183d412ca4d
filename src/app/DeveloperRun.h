#pragma once
#include <string>
#include <vector>

#include "platform/window/GraphicsDevice.h"

namespace app {

/// The game for those who work on it: `main` of debug builds. It begins anew, from what is saved, when somebody changes
/// a file in content/balance or content/config, and listens to its command line:
///
///     game -language ru -seed 7 -size 720x1280 -tools false
///
/// With a seed, all draws come again. The language stays for the next starts. Without tools it looks as a player has
/// it.
bool RunForDeveloper(platform::GraphicsDevice::Options window, std::vector<std::string> arguments);

}   // namespace app
