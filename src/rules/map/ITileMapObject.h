#pragma once
#include <optional>
#include <type_traits>

#include "base/tasks/Task.h"
#include "rules/Enums.h"
#include "rules/map/Path.h"

namespace battle {

/// Anything that occupies tiles: hero, enemy, obstacle. `dynamic_cast` (or `As<T>`) tells what else it can do:
/// ITileMapMovable, IDamageable, IStatusable, EnemyController, HeroPresenter, IEnvironmentObject, ITurnable.
class ITileMapObject : public virtual Object {
public:
    virtual ITileMapObjectView* View() const = 0;   // or none
    virtual battle::Faction Faction() const = 0;
    virtual battle::CombatType CombatType() const = 0;
    virtual GridSize Size() const = 0;
    /// The rectangle it holds on the map; not `Valid` while it is off the map.
    virtual const TileMapRectTransform& Transform() const = 0;

    /// Turns the view, unless it is of a kind that never turns.
    virtual void LookAt(const TileMapRectTransform& target) = 0;
    virtual void LookAt(TilePosition target) = 0;

    /// Puts it there at once. Nothing on the tiles reacts. A rectangle of another size, or a taken tile, raises.
    virtual void Place(const TileMapRectTransform& transform) = 0;
    /// Puts it there and awaits what lies on the tiles: mine, trap, ice.
    virtual Task<> PlaceAsync(TileMapRectTransform transform, CancellationToken ct) = 0;
    /// The rectangle it would hold with its lowest corner on the tile; changes nothing.
    virtual TileMapRectTransform GetTransformForPosition(TilePosition position) const = 0;
    void Place(TilePosition position) { Place(GetTransformForPosition(position)); }
    Task<> PlaceAsync(TilePosition position, CancellationToken ct) {
        return PlaceAsync(GetTransformForPosition(position), std::move(ct));
    }
    /// Takes it off the map. Harmless when it is off.
    virtual void FreeTransform() = 0;

    /// What `As<IDamageable>` finds. Cards and enemies ask it for every tile of every aim, so units answer at once.
    virtual IDamageable* AsDamageable() noexcept;
};

/// What else an object is, or none.
template <class T, class U>
T* As(U* object) noexcept {
    if constexpr (std::is_same_v<T, IDamageable> && std::is_convertible_v<U*, ITileMapObject*>) {
        return object ? object->AsDamageable() : nullptr;
    } else {
        return dynamic_cast<T*>(object);
    }
}

/// An object that walks. One routine moves it at a time. Speeds are world units per second.
class ITileMapMovable : public virtual ITileMapObject {
public:
    /// Whether one more step can be paid now.
    virtual bool CanMove() const = 0;
    /// Only the view goes; follow it with `Place` or `PlaceAsync`, there or back.
    virtual Task<> MoveWithoutPlaceAsync(TileMapRectTransform to, float speed, CancellationToken ct) = 0;
    /// Walks as far as it can pay. True when something on a tile stopped the walk.
    virtual Task<bool> MoveAsync(TileMapRectTransform to, float speed, CancellationToken ct) = 0;
    virtual Task<bool> MoveAsync(Path path, float speed, CancellationToken ct) = 0;
    /// Goes along the path by jumps; the answer is that of `MoveAsync`.
    virtual Task<bool> TryJumpMoveAsync(Path path, ITimeModel& time, CancellationToken ct) = 0;
    /// Slides on by `steps` in the direction of its last step, which began at `oldTransform`, if the place is free.
    virtual Task<> RollForwardAsync(TileMapRectTransform oldTransform, CancellationToken ct, int steps) = 0;
};

/// Lies in a tile's lower slot, beneath a unit.
class IEnvironmentObject : public virtual ITileMapObject {
public:
    /// Reacts to an object that has entered one of its tiles, coming from `oldTransform`. True asks it to stop there.
    virtual Task<bool> ObjectEntryAsync(TileMapRectTransform oldTransform, Ref<ITileMapObject> object,
                                        CancellationToken ct) = 0;
};

/// Acts once per turn of its side.
class ITurnable : public virtual Object {
public:
    virtual Task<> TakeATurn(CancellationToken ct) = 0;
};

}   // namespace battle
