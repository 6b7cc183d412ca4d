#pragma once
#include "platform/figures/FigureReader.h"

namespace platform {

/// Makes a figure from its text, with the baked shade: some tenths of a second of work, so the program takes what
/// tools/bake has made (see FigureLibrary). Rooms (names that lie in content/rooms) are shaded wider, and without a
/// floor beneath.
Figure BuildFigure(FigureReader& reader, std::string_view name);

/// The same from a text that is read already. `shaded` false leaves all in the open, which is quick.
Figure BuildFigure(FigureReader& reader, const FigureSource& source, bool shaded = true);

}   // namespace platform
