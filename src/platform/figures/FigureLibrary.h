#pragma once
#include <set>

#include "base/Object.h"
#include "platform/assets/ContentPaths.h"
#include "platform/figures/Figure.h"

namespace platform {

/// Hands out figures by name, and by form where a figure has some: "Knight", "SkeletonWarrior elite", "RoomCrypt",
/// "cards/FireBall", "scenes/Hall".
class FigureLibrary : public virtual base::Object {
public:
    explicit FigureLibrary(ContentPaths paths) : _paths(std::move(paths)) {}

    /// The baked figure, in well under a millisecond. If nothing is baked, or a text has changed since, it is built
    /// from the texts on the spot, which takes some tenths of a second, a room's some seconds. Nothing is kept here.
    Figure Load(std::string_view name) const;

private:
    ContentPaths _paths;
};

/// Where a figure's block lies in the baked folder.
std::string BakedFigureName(std::string_view figure);

/// Keeps a built figure for the library, with the texts it was built from.
void SaveFigure(const ContentPaths& paths, const Figure& figure, const std::set<std::string>& sources);

}   // namespace platform
