#pragma once
#include <boost/describe/class.hpp>

#include "platform/input/PointerEvents.h"
#include "platform/scene/Component.h"
#include "stage/view/scene/TileToScreenPoint.h"
#include "stage/view/units/UnitStage.h"

namespace battle {

/// Fingers on a unit mean the tile below them, see ITileToScreenPoint. Stands beside the view, with a box.
class UnitInput : public platform::Component,
                  public platform::IPointerClick,
                  public platform::IDragBegin,
                  public platform::IDrag,
                  public platform::IDragEnd {
public:
    void Initialize(UnitStage& stage) { _stage = Ref(stage); }
    void OnPointerClick(const platform::PointerEvent& event) override;
    // Only the hero is dragged, sometimes through somebody who hides him.
    void OnDrag(const platform::PointerEvent& event) override;
    void OnDragEnd(const platform::PointerEvent& event) override;

protected:
    TileTouchData TouchOf(const platform::PointerEvent& event) const { return TouchAt(event.Position); }
    TileTouchData TouchAt(glm::vec2 pixel) const;
    IPlayerInput& Input() const noexcept { return _stage->Parts.PlayerInput; }
    ITile* TileBelow() const;

private:
    Ref<UnitStage> _stage;
    BOOST_DESCRIBE_CLASS(UnitInput, (), (), (), ())
};

/// He can be dragged, also beyond the map. He covers a part of the tile behind him, which can be tapped through him.
class HeroViewInput final : public UnitInput, public platform::IPointerDown, public platform::IPointerUp {
public:
    void OnPointerDown(const platform::PointerEvent& event) override;
    void OnPointerUp(const platform::PointerEvent& event) override;
    bool OnDragBegin(const platform::PointerEvent& event) override;

private:
    BOOST_DESCRIBE_CLASS(HeroViewInput, (UnitInput), (), (), ())
};

/// His box is only so high that the middle of the tile behind him can be touched.
class EnemyViewInput final : public UnitInput,
                             public virtual IBodyOnTile,
                             public platform::IPointerDown,
                             public platform::IPointerUp {
public:
    ITile* OwnTile() const override { return TileBelow(); }
    void OnPointerDown(const platform::PointerEvent& event) override;
    void OnPointerUp(const platform::PointerEvent& event) override;
    bool OnDragBegin(const platform::PointerEvent& event) override;

private:
    BOOST_DESCRIBE_CLASS(EnemyViewInput, (UnitInput), (), (), ())
};

}   // namespace battle
