#pragma once
#include <iosfwd>
#include <string>

#include "rules/Enums.h"
#include "rules/map/TilePosition.h"

namespace battle {

/// The tiles of a rectangle, X in the outer loop and Z in the inner one. Costs nothing to make; also yields tiles off
/// the map.
class TileRange {
public:
    class Iterator {
    public:
        using value_type = TilePosition;
        using difference_type = std::ptrdiff_t;
        Iterator() noexcept = default;
        Iterator(TilePosition at, int firstZ, int lastZ) noexcept : _at(at), _firstZ(firstZ), _lastZ(lastZ) {}
        TilePosition operator*() const noexcept { return _at; }
        Iterator& operator++() noexcept {
            if (++_at.Z > _lastZ) _at = {.Z = _firstZ, .X = _at.X + 1};
            return *this;
        }
        Iterator operator++(int) noexcept {
            const Iterator before = *this;
            ++*this;
            return before;
        }
        bool operator==(const Iterator& other) const noexcept { return _at == other._at; }

    private:
        TilePosition _at;
        int _firstZ = 0, _lastZ = 0;
    };

    TileRange(TilePosition first, TilePosition last) noexcept : _first(first), _last(last) {}
    Iterator begin() const noexcept { return {_first, _first.Z, _last.Z}; }
    Iterator end() const noexcept {
        return {IsEmpty() ? _first : TilePosition{.Z = _first.Z, .X = _last.X + 1}, _first.Z, _last.Z};
    }
    bool IsEmpty() const noexcept { return _last.X < _first.X || _last.Z < _first.Z; }
    int Count() const noexcept { return IsEmpty() ? 0 : (_last.X - _first.X + 1) * (_last.Z - _first.Z + 1); }
    TilePosition First() const noexcept { return _first; }
    TilePosition Last() const noexcept { return _last; }
    bool Contains(TilePosition tile) const noexcept {
        return tile.X >= _first.X && tile.X <= _last.X && tile.Z >= _first.Z && tile.Z <= _last.Z;
    }

private:
    TilePosition _first, _last;
};

/// The rectangle of tiles that something occupies, as its centre and size. The default value is no rectangle at all: an
/// object that is not on the map.
struct TileMapRectTransform {
    bool Valid = false;
    GridSize Size;
    GridPoint FloatPosition;   // the centre: a whole number where the size is odd, a half where it is even

    TileMapRectTransform() noexcept = default;
    /// `anchor` names the part of the object that lies on the point. Only the four sides shift the centre.
    TileMapRectTransform(GridPoint floatPosition, GridSize size,
                         TileMapObjectAnchorPosition anchor = TileMapObjectAnchorPosition::Center) noexcept;
    /// Only a point: size 0, covers no tile.
    explicit TileMapRectTransform(TilePosition tile) noexcept : TileMapRectTransform(tile.ToVector2(), GridSize{}) {}

    /// The empty rectangle at the origin.
    static TileMapRectTransform ZeroTransform() noexcept { return {GridPoint{}, GridSize{}}; }

    /// From the centre to the centre of the outermost tile: 0 for size 1, a half for size 2.
    static GridPoint GetObjectExtend(GridSize size) noexcept {
        return {static_cast<float>(size.X - 1) * 0.5f, static_cast<float>(size.Z - 1) * 0.5f};
    }
    GridPoint GetTilesExtend() const noexcept { return GetObjectExtend(Size); }

    /// The tile of the centre, halves rounded to even: for an even size one of the two middle tiles, chosen by parity.
    TilePosition ToTile() const noexcept;
    /// The tiles it covers; none for a size of 0.
    TileRange Tiles() const noexcept;

    /// The same size around the moved centre.
    TileMapRectTransform operator+(const TileMapRectTransform& other) const noexcept {
        return {FloatPosition + other.FloatPosition, Size};
    }
    TileMapRectTransform operator-(const TileMapRectTransform& other) const noexcept {
        return {FloatPosition - other.FloatPosition, Size};
    }
    TileMapRectTransform operator*(float ratio) const noexcept { return {FloatPosition * ratio, Size}; }
    /// The step that leads there: a rectangle of size 0 at the sign of each coordinate of `ToTile`.
    TileMapRectTransform Normalized() const noexcept { return TileMapRectTransform(ToTile().Normalized()); }

    /// Same size, and centres that differ by no more than arithmetic does. `Valid` is not compared.
    bool operator==(const TileMapRectTransform& other) const noexcept;

    std::string ToString() const;
};

std::ostream& operator<<(std::ostream& out, const TileMapRectTransform& rectangle);

/// Halves go to the even neighbour, whatever the machine's rounding mode: 2.5 gives 2, 3.5 gives 4.
int RoundHalfToEven(float value) noexcept;

}   // namespace battle
