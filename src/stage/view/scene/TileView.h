#pragma once
#include <boost/describe/class.hpp>

#include "platform/input/BoxCollider.h"
#include "platform/input/PointerEvents.h"
#include "platform/scene/Component.h"
#include "rules/Fwd.h"
#include "rules/map/ITileMapObjectView.h"

namespace battle {

/// Hears what fingers do on the tiles.
class IObserverTileClick : public virtual Object {
public:
    virtual void OnClick(glm::vec2 pixel) = 0;
    virtual void OnPointerDown(glm::vec2 pixel) = 0;
    virtual void OnPointerUp(glm::vec2 pixel) = 0;
    virtual void OnDrag(glm::vec2 pixel) = 0;
};

/// One tile of the arena. It cannot be seen, since the floor belongs to the room; it can be touched and stood on.
class TileView final : public platform::Component,
                       public virtual ITileView,
                       public platform::IPointerDown,
                       public platform::IPointerUp,
                       public platform::IPointerClick,
                       public platform::IDragBegin,
                       public platform::IDrag {
public:
    /// In the last row heads are seen before the wall: fingers there are heard, too.
    void Initialize(ITile& tile, IObserverTileClick& observer, bool isLast);
    void Deinitialize() { _observer = WeakRef<IObserverTileClick>(); }

    ITile& Model() const noexcept { return *_model; }
    const platform::BoxCollider& Box() const noexcept { return *_boxCollider; }
    const WorldPoint& Scale() const noexcept { return _tileScale; }
    WorldPoint StayPoint() const override { return WorldPosition() + _pointOffset; }
    WorldPoint WorldPosition() const override;
    battle::TilePosition TilePosition() const override;

    void OnPointerDown(const platform::PointerEvent& event) override;
    void OnPointerUp(const platform::PointerEvent& event) override;
    void OnPointerClick(const platform::PointerEvent& event) override;
    bool OnDragBegin(const platform::PointerEvent&) override { return true; }
    void OnDrag(const platform::PointerEvent& event) override;

private:
    glm::vec3 _pointOffset{0};   // of the place where units stand
    platform::Handle<platform::BoxCollider> _boxCollider;
    glm::vec3 _tileScale{1};                         // its size in the world
    platform::Handle<platform::SceneObject> _wall;   // behind it

    ITile* _model = nullptr;
    WeakRef<IObserverTileClick> _observer;
    BOOST_DESCRIBE_CLASS(TileView, (), (), (), (_pointOffset, _boxCollider, _tileScale, _wall))
};

}   // namespace battle
