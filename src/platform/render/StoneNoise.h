#pragma once
#include "platform/render/Gl.h"

namespace platform {

/// A grey texture of uneven stone, the mean in the middle, whose edges fit each other.
Texture MakeStoneNoise();

}   // namespace platform
