#pragma once
#include <string>
#include <vector>

#include "rules/map/TileMapRectTransform.h"

namespace battle {

/// A walk: the rectangles of its steps in order, one tile apart, the start left out. The default value is no path at
/// all.
struct Path {
    std::vector<TileMapRectTransform> Points;
    bool Achieved = false;   // whether it ends on the target; otherwise it ends on the reachable place closest to it
    bool Valid = false;      // whether a search made it

    Path() noexcept = default;
    Path(std::vector<TileMapRectTransform> points, bool achived) noexcept
        : Points(std::move(points)), Achieved(achived), Valid(true) {}

    /// There is at least one step to walk.
    bool Exist() const noexcept { return Valid && !Points.empty(); }
    bool NoPath() const noexcept { return !Exist(); }
    std::string ToString() const;
};

/// The answer of the searches for a target. Without a target, `TileMapObject` is none and the path is no path.
struct ClosestObjectResult {
    ITileMapObject* TileMapObject = nullptr;
    battle::Path Path;
    bool IsFound() const noexcept { return TileMapObject != nullptr; }
};

}   // namespace battle
