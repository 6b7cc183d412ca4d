#pragma once
#include "platform/render/Bitmap.h"

namespace platform {

/// The picture in few bytes, without a loss. A tenth larger than PNG, but read in a third of the time: pages wait for
/// it.
std::string Pack(const Bitmap& image);

/// Throws std::out_of_range for bytes that are damaged.
Bitmap Unpack(std::string_view bytes);

}   // namespace platform
