#pragma once

namespace base {}

/// The framework's general part: it knows nothing of a window, a scene or the game.
namespace core {
using namespace base;
}
