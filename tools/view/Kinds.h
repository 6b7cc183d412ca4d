#pragma once
#include <span>
#include <string>

#include "platform/render/Bitmap.h"

namespace view {

/// What comes after the kind on the command line.
using Words = std::span<const std::string>;

/// Something of the game that can be drawn to a picture. A new kind is one function, and its line in main.cpp.
struct Kind {
    const char *Name, *Usage;
    platform::Bitmap (*Draw)(Words words);
};

platform::Bitmap DrawTemplate(Words words);

}   // namespace view
