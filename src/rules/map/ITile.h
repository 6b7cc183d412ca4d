#pragma once
#include <memory>
#include <optional>
#include <utility>
#include <vector>

#include "base/Object.h"
#include "base/TypeName.h"
#include "rules/map/TilePosition.h"

namespace battle {

enum class TileType : int;

/// What others keep on a tile, at most one value of each type (such as the mark of a coming summon).
class TileData {
public:
    template <class T>
    void Set(T value) {
        TryRemove<T>();
        _values.emplace_back(KeyOf<T>(), std::make_shared<T>(std::move(value)));
    }
    template <class T>
    T* TryGet() const noexcept {
        for (const auto& [type, value] : _values) {
            if (type == KeyOf<T>()) return static_cast<T*>(value.get());
        }
        return nullptr;
    }
    template <class T>
    bool Has() const noexcept {
        return TryGet<T>() != nullptr;
    }
    template <class T>
    bool TryRemove() {
        return std::erase_if(_values, [](const auto& entry) { return entry.first == KeyOf<T>(); }) > 0;
    }

private:
    std::vector<std::pair<TypeKey, std::shared_ptr<void>>> _values;
};

/// One cell of the map. It holds at most one object (hero, enemy or obstacle) and, beneath it, at most one environment
/// object (ice, mine or trap).
class ITile : public virtual Object {
public:
    virtual TilePosition Position() const = 0;
    virtual TileType Type() const = 0;
    virtual bool IsOccupied() const = 0;
    virtual ITileMapObject* Object() const = 0;   // or none
    virtual bool HasEnvironment() const = 0;
    virtual IEnvironmentObject* EnvironmentObject() const = 0;   // or none
    virtual TileData& Data() const = 0;

    /// Where a unit on the tile stands in the scene, and where the tile is. The origin until a view is bound.
    virtual WorldPoint StayPoint() const = 0;
    virtual WorldPoint WorldPosition() const = 0;
    /// The scene binds the tile's view when it lays out the map, and takes it away with none.
    virtual void SetView(ITileView* view) = 0;
};

/// The tile holds an obstacle, which unlike a unit also stops rays.
bool HasObstacle(const ITile& tile) noexcept;

}   // namespace battle
