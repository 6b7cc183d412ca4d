#pragma once
#include <cstdint>
#include <string>
#include <string_view>

#include "platform/figures/Figure.h"

namespace platform {

/// Raise it when the stored form or anything in the way figures are built or shaded changes: all of them are baked
/// anew.
inline constexpr std::uint32_t kFigureBlockVersion = 1;

/// A built figure as one block of bytes.
std::string WriteFigureBlock(const Figure& figure);

/// Throws std::out_of_range for a block that is damaged.
Figure ReadFigureBlock(std::string_view bytes);

}   // namespace platform
