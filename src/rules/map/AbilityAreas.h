#pragma once
// How something is aimed: the use area says where, the affected area what it hits there.
#include <utility>

#include "rules/map/AreaCalculators.h"

namespace battle {

/// What a hit by `user` on `target` covers. Never off the map.
class IAffectedAreaCalculator : public virtual Object {
public:
    virtual TileMapArea GetAffectedArea(const ITileMap& map, const TileMapRectTransform& user,
                                        const TileMapRectTransform& target) const = 0;
};

class AroundUserAffectedAreaCalculator final : public virtual IAffectedAreaCalculator {
public:
    explicit AroundUserAffectedAreaCalculator(Ref<IAreaCalculator> shape) noexcept : _shape(std::move(shape)) {}
    TileMapArea GetAffectedArea(const ITileMap& map, const TileMapRectTransform& user,
                                const TileMapRectTransform& target) const override;

private:
    Ref<IAreaCalculator> _shape;
};

class AroundTargetAffectedAreaCalculator final : public virtual IAffectedAreaCalculator {
public:
    explicit AroundTargetAffectedAreaCalculator(Ref<IAreaCalculator> shape) noexcept : _shape(std::move(shape)) {}
    TileMapArea GetAffectedArea(const ITileMap& map, const TileMapRectTransform& user,
                                const TileMapRectTransform& target) const override;

private:
    Ref<IAreaCalculator> _shape;
};

/// `size` tiles in a straight line towards the target, the nearest `offset` steps away. Empty when the target is off
/// both axes.
class LineAffectedAreaCalculator final : public virtual IAffectedAreaCalculator {
public:
    LineAffectedAreaCalculator(int size, int offset) noexcept : _size(size), _offset(offset) {}
    TileMapArea GetAffectedArea(const ITileMap& map, const TileMapRectTransform& user,
                                const TileMapRectTransform& target) const override;

private:
    int _size, _offset;
};

/// A band in front of a user of `size` tiles, as wide as the user and `length` deep, on the side where the target is
/// farther away (along Z on a tie). Each lane runs from its far end towards the user.
class Line2AffectedAreaCalculator final : public virtual IAffectedAreaCalculator {
public:
    Line2AffectedAreaCalculator(int length, int offset, GridSize size) noexcept
        : _length(length), _offset(offset), _size(size) {}
    TileMapArea GetAffectedArea(const ITileMap& map, const TileMapRectTransform& user,
                                const TileMapRectTransform& target) const override;

private:
    int _length, _offset;
    GridSize _size;
};

/// A wedge towards the target: `length` rows, the first one `offset` steps away and reaching `initWidth` / 2 tiles to
/// each side, each further one `widthIncrement` / 2 more. The centre is the middle of the first row.
class TaperAffectedAreaCalculator final : public virtual IAffectedAreaCalculator {
public:
    TaperAffectedAreaCalculator(int length, int offset, int initWidth, int widthIncrement) noexcept
        : _length(length), _offset(offset), _initWidth(initWidth), _widthIncrement(widthIncrement) {}
    TileMapArea GetAffectedArea(const ITileMap& map, const TileMapRectTransform& user,
                                const TileMapRectTransform& target) const override;

private:
    int _length, _offset, _initWidth, _widthIncrement;
};

/// The affected areas that need no parameter. Keep what you get.
namespace AffectedAreaCalculator {
Ref<IAffectedAreaCalculator> TargetSingleTile();
Ref<IAffectedAreaCalculator> UserSingleTile();
Ref<IAffectedAreaCalculator> AllMap();
}   // namespace AffectedAreaCalculator

/// Valid is what shares a tile with the use area. Two rules sharpen that for an affected area that covers its own
/// centre.
struct AimRules {
    bool TargetOnCenter = false;          // something has to stand on the centre
    bool DamageCenterInAimArea = false;   // the centre itself has to lie in the use area
};

/// How an ability is aimed. Ask for the use area once, then for each candidate target for the affected area and whether
/// that is valid; a valid affected area is what the ability is then used on.
class AbilityAreaCalculator : public virtual Object {
public:
    AbilityAreaCalculator(Ref<IAreaCalculator> useArea, Ref<IAffectedAreaCalculator> affectedArea,
                          AimRules rules = {}) noexcept
        : _useArea(std::move(useArea)), _affectedArea(std::move(affectedArea)), _rules(rules) {}
    TileMapArea GetUseArea(const ITileMap& map, const TileMapRectTransform& user) const;
    bool IsValidToUse(const ITileMap& map, const TileMapArea& useArea, const TileMapArea& affectedArea) const;
    TileMapArea GetAffectedArea(const ITileMap& map, const TileMapRectTransform& user,
                                const TileMapRectTransform& target) const;
    const IAreaCalculator& Calculator() const noexcept { return *_useArea; }   // the shape of the use area

private:
    Ref<IAreaCalculator> _useArea;
    Ref<IAffectedAreaCalculator> _affectedArea;
    AimRules _rules;
};

/// The four arms of a cross; hits the aimed tile.
class CrossAbilityAreaCalculator final : public AbilityAreaCalculator {
public:
    CrossAbilityAreaCalculator(int size, bool needTargetOnCenter);
};
/// The same, with arms that end on the first object.
class CrossAreaEndsOnObjectAbilityCalculator final : public AbilityAreaCalculator {
public:
    CrossAreaEndsOnObjectAbilityCalculator(int size, bool needTargetOnCenter);
};
/// The four tiles exactly `size` straight steps away; hits the aimed tile.
class XorCrossAbilityAreaCalculator final : public AbilityAreaCalculator {
public:
    XorCrossAbilityAreaCalculator(int size, bool needTargetOnCenter);
};

namespace AbilityCalculator {
/// For cards on the hero himself: aimed anywhere, and the whole map is "hit", with the hero as its centre.
Ref<AbilityAreaCalculator> AllMap();
/// Aimed anywhere, hits the hero's tile.
Ref<AbilityAreaCalculator> SelfCast();
}   // namespace AbilityCalculator

}   // namespace battle
